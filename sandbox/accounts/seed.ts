import { drawnFile } from '../core/painter';
import { mainRestaurantId, otherRestaurantId, seedId } from '../core/seeding';
import type { World } from '../core/world';
import type { CrewRole } from '../crew/types';
import { hashPassword } from './passwords';
import { drawPortrait } from './portrait';
import type { KitchenStation, Role, StaffRole, User } from './types';

interface SamplePerson {
  name: string;
  /** An e-mail address, or the mobile number of kitchen staff. */
  signIn: string;
  password: string;
  role: Role;
  staffRole?: StaffRole;
  station?: KitchenStation;
  crewRole?: CrewRole;
  isActive?: boolean;
  hasPhoto?: boolean;
  restaurantId?: string;
}

/** The sample accounts. These passwords exist nowhere but in the sandbox. */
export const samplePeople: SamplePerson[] = [
  {
    name: 'Meera Salunke',
    signIn: 'owner@chandanvela.test',
    password: 'Sandbox#1',
    role: 'owner',
    hasPhoto: true,
  },
  { name: 'Farid Inamdar', signIn: 'office@chandanvela.test', password: 'Sandbox#2', role: 'subadmin' },
  { name: 'Leela Varghese', signIn: 'support@chandanvela.test', password: 'Sandbox#3', role: 'superadmin' },
  {
    name: 'Kavita Rane',
    signIn: 'manager@chandanvela.test',
    password: 'Sandbox#4',
    role: 'crew',
    staffRole: 'ADMIN',
  },
  // A password may end in a blank: nobody may trim it.
  {
    name: 'Asha Pawar',
    signIn: 'asha@example.test',
    password: 'Sandbox#5 ',
    role: 'crew',
    staffRole: 'CASHIER',
  },
  {
    name: 'Imran Shaikh',
    signIn: 'waiter@chandanvela.test',
    password: 'Sandbox#6',
    role: 'crew',
    staffRole: 'WAITER',
    hasPhoto: true,
  },
  {
    name: 'Lakshmi Naik',
    signIn: '9000000207',
    password: 'Sandbox#7',
    role: 'crew',
    staffRole: 'COOK',
    crewRole: 'crew_member',
  },
  {
    name: 'Joel Braganza',
    signIn: '9000000208',
    password: 'Sandbox#8',
    role: 'crew',
    staffRole: 'COOK',
    station: 'bar',
    crewRole: 'beverage_staff',
  },
  {
    name: 'Devu Thakar',
    signIn: '9000000209',
    password: 'Sandbox#9',
    role: 'crew',
    staffRole: 'COOK',
    station: 'dessert',
    crewRole: 'dessert_staff',
    isActive: false,
  },
  {
    name: 'Tara Bisht',
    signIn: 'owner@neelkhadi.test',
    password: 'Sandbox#10',
    role: 'owner',
    restaurantId: otherRestaurantId,
  },
  {
    name: 'Savitri Deshpande-Kulkarni',
    signIn: '9000000211',
    password: 'Sandbox#11',
    role: 'crew',
    staffRole: 'COOK',
    crewRole: 'kitchen_supervisor',
  },
  {
    name: 'गणपत जाधव',
    signIn: '9000000212',
    password: 'Sandbox#12',
    role: 'crew',
    staffRole: 'COOK',
    crewRole: 'packing_staff',
  },
  {
    name: 'Maria Piedade Fernandes e Souza',
    signIn: 'maria@chandanvela.test',
    password: 'Sandbox#13',
    role: 'crew',
    staffRole: 'COOK',
    station: 'bar',
    crewRole: 'beverage_staff',
  },
  {
    name: 'Nilesh',
    signIn: '9000000214',
    password: 'Sandbox#14',
    role: 'crew',
    staffRole: 'COOK',
    crewRole: 'crew_member',
  },
];

let hashes: string[] = [];

/** Hashing is slow on purpose, so it happens once in a process and not at every reset. */
export async function prepareSampleAccounts(): Promise<void> {
  if (hashes.length === 0)
    hashes = await Promise.all(samplePeople.map(({ password }) => hashPassword(password)));
}

const stationNames = { kitchen: 'Main Kitchen', bar: 'Bar', dessert: 'Sweets' };

function sampleUser(
  person: SamplePerson,
  number: number,
  passwordHash: string,
): Omit<User, 'createdAt' | 'updatedAt'> {
  const { name, role, staffRole = '', station = 'kitchen', crewRole, isActive = true } = person;
  const hasEmail = person.signIn.includes('@');
  // Kitchen staff have what they sign in with, and nothing else.
  const ownPhone = crewRole ? '' : `90000002${String(number).padStart(2, '0')}`;
  return {
    _id: seedId('users', number),
    restaurantId: person.restaurantId ?? mainRestaurantId,
    name,
    email: hasEmail ? person.signIn : '',
    phone: hasEmail ? ownPhone : person.signIn,
    role,
    staffRole,
    kitchenStation: station,
    assignedKitchenName: staffRole === 'COOK' ? stationNames[station] : '',
    permissions: crewRole ? ['crew.view.orders', 'crew.print.kot', 'crew.update.status'] : [],
    profilePicture: person.hasPhoto ? `/uploads/people/${number}.png` : '',
    passwordHash,
    isActive,
    registration: 'approved',
    crew: crewRole ? { role: crewRole, employeeId: '', kitchenIds: [station], settings: {} } : null,
  };
}

export function seedAccounts(world: World): void {
  if (hashes.length === 0) throw new Error('prepareSampleAccounts() has to run first.');
  samplePeople.forEach((person, index) => {
    const number = index + 1;
    const { profilePicture } = world.users.insert(sampleUser(person, number, hashes[index]!));
    if (profilePicture) {
      world.files.set(
        profilePicture,
        drawnFile(`person ${number}`, () => drawPortrait(number)),
      );
    }
  });
}
