import type { AxiosRequestConfig } from 'axios';
import { apiClient } from '@/server/http/client';
import { asWrite } from '@/server/http/idempotency';
import { apiPath } from '@/server/http/path';
import type { MenuCategory } from './types';

type Fields = Record<string, unknown>;

const CATEGORY_LIMIT = { timeout: 15_000 };

interface MenuItemsQuery extends Fields {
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
  createCategory: (body: Fields, key?: string) =>
    apiClient.post('/menu/categories', body, asWrite(key, CATEGORY_LIMIT)),
  renameCategory: (id: string, body: Fields, key?: string, seen?: MenuCategory) =>
    apiClient.put(apiPath`/menu/categories/${id}`, body, asWrite(key, { ...CATEGORY_LIMIT, __seen: seen })),
  deleteCategory: (id: string, key?: string) =>
    apiClient.delete(apiPath`/menu/categories/${id}`, asWrite(key, CATEGORY_LIMIT)),
  moveItemsBetweenCategories: (body: Fields, key?: string) =>
    apiClient.post('/menu/categories/move-items', body, asWrite(key, { timeout: 20_000 })),
  createMenuItem: (body: Fields | FormData, key?: string, options?: AxiosRequestConfig) =>
    apiClient.post('/menu', body, asWrite(key, options)),
  updateMenuItem: (id: string, body: Fields | FormData, key?: string, options?: AxiosRequestConfig) =>
    apiClient.put(apiPath`/menu/${id}`, body, asWrite(key, options)),
  deleteMenuItem: (id: string, key?: string) => apiClient.delete(apiPath`/menu/${id}`, asWrite(key)),
  getIngredientSuggestions: (id: string) =>
    apiClient.get(apiPath`/menu/suggestions/${id}`, { timeout: 25_000 }),
};
