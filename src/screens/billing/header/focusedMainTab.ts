import type { MainTab } from '@/screens/routes';
import { isRecord } from '@/utils/serverValues';

const TABS: readonly unknown[] = ['Billing', 'Orders', 'Reports', 'Settings'] satisfies MainTab[];

function focusedRoute(state: unknown): Record<string, unknown> {
  if (!isRecord(state) || !Array.isArray(state.routes)) return {};
  const route: unknown = state.routes[Number(state.index ?? 0)];
  return isRecord(route) ? route : {};
}

/** Takes the navigation state of the tabs or of the stack above them. If no tab can be read from it: "Billing". */
export function focusedMainTabName(state: unknown): MainTab {
  const route = focusedRoute(state);
  const { name } = route.name === 'Main' ? focusedRoute(route.state) : route;
  return TABS.includes(name) ? (name as MainTab) : 'Billing';
}
