import { apiClient } from '@/server/http/client';
import { apiPath } from '@/server/http/path';

type Fields = Record<string, unknown>;

/** A dish with a photo goes up slowly. */
const forBody = (body: Fields | FormData) => (body instanceof FormData ? { timeout: 90_000 } : undefined);

export interface MenuItemsQuery extends Fields {
  page?: number;
  limit?: number;
  /** "0" has the server check the stock of every dish's ingredients, which takes longer. */
  pos?: '0' | '1';
  /** Another way to ask for `pos` "0". */
  ingredientCheck?: boolean | string;
}

export const menuAPI = {
  getMenuItems: ({ ingredientCheck, pos, ...options }: MenuItemsQuery = {}) => {
    const isChecked = ingredientCheck === true || ingredientCheck === '1';
    return apiClient.get('/menu', {
      params: { page: 1, limit: 200, includeTotal: '0', ...options, pos: pos ?? (isChecked ? '0' : '1') },
      timeout: 15_000,
    });
  },
  getCategories: (restaurantId?: string | null) =>
    apiClient.get('/menu/categories', {
      params: restaurantId ? { restaurantId } : undefined,
      timeout: 10_000,
    }),
  createCategory: (body: Fields) => apiClient.post('/menu/categories', body, { timeout: 15_000 }),
  renameCategory: (id: string, body: Fields) =>
    apiClient.put(apiPath`/menu/categories/${id}`, body, { timeout: 15_000 }),
  deleteCategory: (id: string) => apiClient.delete(apiPath`/menu/categories/${id}`, { timeout: 15_000 }),
  moveItemsBetweenCategories: (body: Fields) =>
    apiClient.post('/menu/categories/move-items', body, { timeout: 20_000 }),
  createMenuItem: (body: Fields | FormData) => apiClient.post('/menu', body, forBody(body)),
  updateMenuItem: (id: string, body: Fields | FormData) =>
    apiClient.put(apiPath`/menu/${id}`, body, forBody(body)),
  deleteMenuItem: (id: string) => apiClient.delete(apiPath`/menu/${id}`),
  getIngredientSuggestions: (id: string) =>
    apiClient.get(apiPath`/menu/suggestions/${id}`, { timeout: 25_000 }),
};
