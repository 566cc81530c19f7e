import type { AxiosRequestConfig, AxiosResponse } from 'axios';
import { formFile } from '@/platform/formFile';
import { getErrorMessage } from '@/server/http/errors';
import { hasInternet } from '@/server/offline/internet';
import type { UnknownRecord } from '@/utils/serverValues';
import {
  itemCategoryName,
  itemImageRaw,
  itemIsVegTri,
  itemName,
  itemSortOrder,
  readPrice,
} from './accessors';
import { menuAPI } from './api';
import {
  normalizePickedImageForUpload,
  normalizeUploadMimeType,
  type PickedImageAsset,
  readNormalizedImageBase64,
} from './squarePhoto';
import type { MenuItem } from './types';

/** What the editor has checked. An update holds the changed members alone: the others keep their value on the server. */
export interface MenuItemSaveInput {
  name: string;
  /** No screen has a field for it; an empty one leaves the server's text as it is. */
  description?: string;
  price: number;
  category: string;
  /** Minutes. */
  prepTime: number;
  /** null: either. */
  isVeg: boolean | null;
  isAvailable: boolean;
  sortOrder: number;
  /** Takes the photo away. */
  clearImage?: boolean;
}

type Input = Partial<MenuItemSaveInput>;

/** The members of a dish that a save sets, in the form in which the menu shows them. */
export function shownMembers({ clearImage, description, imageData, imageMime, ...members }: UnknownRecord) {
  return { ...members, ...(clearImage === true && { image: undefined }) } as Partial<MenuItem>;
}

/** A dish with what is typed in one form, however the server or the app wrote it. */
export const inOneForm = (item: MenuItem) => ({
  ...item,
  name: itemName(item),
  price: readPrice(item.price),
  category: itemCategoryName(item),
  prepTime: readPrice(item.prepTime),
  sortOrder: itemSortOrder(item),
  isVeg: itemIsVegTri(item),
  image: itemImageRaw(item),
});

const buildMenuItemJsonBody = ({ name, category, clearImage, ...plain }: Input) => ({
  ...(name !== undefined && { name: name.trim() }),
  ...plain,
  ...(category !== undefined && { category: category.trim() || 'General' }),
  ...(clearImage && { clearImage }),
});

async function buildMenuFormData(input: Input, photo: PickedImageAsset): Promise<FormData> {
  const { uri, mimeType, fileName } = await normalizePickedImageForUpload(photo);
  const form = new FormData();
  for (const [name, value] of Object.entries(buildMenuItemJsonBody(input))) form.append(name, String(value));
  const file = { uri, type: normalizeUploadMimeType(mimeType), name: fileName ?? 'menu-item.jpg' };
  await formFile.appendFile(form, 'image', file);
  return form;
}

type Send = (body: Record<string, unknown> | FormData, options: AxiosRequestConfig) => Promise<AxiosResponse>;

/** Photos go up slowly. */
const LIMIT = { timeout: 90_000 };

/** With a new photo it goes as a form and, if that fails, with the photo as text: some networks and servers take only one. */
async function save(
  input: Input,
  photo: PickedImageAsset | null,
  send: Send,
  options?: AxiosRequestConfig,
): Promise<unknown> {
  if (!photo?.uri) return (await send(buildMenuItemJsonBody(input), { ...LIMIT, ...options })).data;
  try {
    return (await send(await buildMenuFormData(input, photo), LIMIT)).data;
  } catch (first) {
    // Behind a dead line the user would wait as long once more, for nothing.
    if (!hasInternet()) throw first;
    try {
      const imageData = await readNormalizedImageBase64(photo);
      const body = { ...buildMenuItemJsonBody(input), imageData, imageMime: 'image/jpeg' };
      // Not kept for later: the user hears that it failed and saves again, and then there would be two dishes.
      return (await send(body, { ...LIMIT, __skipOfflineQueue: true })).data;
    } catch (second) {
      throw first instanceof Error && getErrorMessage(first) ? first : second;
    }
  }
}

/** Gives the body of the reply. Under one `key` the server makes one dish, however often it is asked. */
export const createMenuItemWithOptionalImage = (
  input: MenuItemSaveInput,
  photo: PickedImageAsset | null,
  key: string,
  options?: AxiosRequestConfig,
): Promise<unknown> => {
  const send: Send = (body, config) => menuAPI.createMenuItem(body, key, config);
  return save({ description: '', ...input }, photo, send, options);
};

/** `seen`: the dish as the form found it. */
export const updateMenuItemWithOptionalImage = (
  id: string,
  changes: Input,
  photo: PickedImageAsset | null,
  key: string,
  seen?: MenuItem,
): Promise<unknown> => {
  const found = seen && { __seen: inOneForm(seen) };
  return save(changes, photo, (body, options) =>
    menuAPI.updateMenuItem(id, body, key, { ...options, ...found }),
  );
};
