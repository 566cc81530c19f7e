import { latinDigits } from '@/utils/latinDigits';
import { generateCrewPassword } from './credentials';
import { DEFAULT_CREW_PERMISSIONS, DEFAULT_CREW_SETTINGS } from './options';
import type { CrewMember, CrewSaveBody } from './types';

/** An account as it is typed. */
export interface CrewForm {
  name: string;
  mobile: string;
  email: string;
  password: string;
  confirmPassword: string;
  employeeId: string;
  role: string;
  /** "kitchen, bar" */
  kitchenIds: string;
  assignedKitchenName: string;
  permissions: string[];
  settings: Record<string, boolean>;
  isActive: boolean;
}

export const MAIN_KITCHEN = 'Main Kitchen';

export function emptyForm(): CrewForm {
  const password = generateCrewPassword();
  return {
    name: '',
    mobile: '',
    email: '',
    password,
    confirmPassword: password,
    employeeId: '',
    role: 'crew_member',
    kitchenIds: 'kitchen',
    assignedKitchenName: MAIN_KITCHEN,
    permissions: [...DEFAULT_CREW_PERMISSIONS],
    settings: DEFAULT_CREW_SETTINGS,
    isActive: true,
  };
}

export const formFromCrew = (member: CrewMember): CrewForm => ({
  name: member.name,
  mobile: member.mobile,
  email: member.email,
  password: '',
  confirmPassword: '',
  employeeId: member.employeeId,
  role: member.role,
  kitchenIds: member.kitchenIds.join(', ') || 'kitchen',
  assignedKitchenName: member.assignedKitchenName || MAIN_KITCHEN,
  permissions: member.permissions,
  settings: { ...DEFAULT_CREW_SETTINGS, ...member.settings },
  isActive: member.isActive,
});

/** Why the account can't be saved yet; null when it can. */
export function faultOfCrewForm(form: CrewForm, creating: boolean): string | null {
  if (!form.name.trim()) return 'Crew name is required';
  if (!form.mobile.trim() && !form.email.trim()) return 'Mobile number or email is required';
  if (creating && !form.password) return 'Password is required';
  if (form.password && form.password !== form.confirmPassword) return 'Passwords do not match';
  return null;
}

/** Of the whole form for a new account, else of what was changed in it. */
export function buildCrewSaveBody(
  { confirmPassword: _, ...form }: Partial<CrewForm>,
  creating: boolean,
): CrewSaveBody {
  const { kitchenIds, assignedKitchenName, isActive, password, ...others } = form;
  const body: CrewSaveBody = { ...others };
  if (body.mobile) body.mobile = latinDigits(body.mobile);
  for (const name of ['name', 'mobile', 'email', 'employeeId'] as const) {
    const text = body[name]?.trim();
    // An emptied field is sent too: if it were left out, the old number or address would stay, and people could go on
    // signing in with it.
    if (text || (text === '' && !creating)) body[name] = text;
    else delete body[name];
  }
  if (password) body.password = password;
  if (kitchenIds !== undefined) {
    body.kitchenIds = kitchenIds
      .split(',')
      .map((id) => id.trim())
      .filter(Boolean);
  }
  if (assignedKitchenName !== undefined)
    body.assignedKitchenName = assignedKitchenName.trim() || MAIN_KITCHEN;
  if (isActive !== undefined) body.status = isActive ? 'active' : 'inactive';
  return body;
}
