import { isRecord } from './serverValues';

const MEDIA_KEYS = [
  'url',
  'src',
  'href',
  'secure_url',
  'secureUrl',
  'publicUrl',
  'public_id',
  'path',
  'logo',
  'image',
];

/** A picture's address, which the server sends as text, number, list or object. */
export function coerceMediaFieldToString(value: unknown): string | null {
  if (typeof value === 'string') return value.trim() || null;
  if (typeof value === 'number') return Number.isFinite(value) ? String(value) : null;
  if (Array.isArray(value)) return value.length > 0 ? coerceMediaFieldToString(value[0]) : null;
  if (!isRecord(value)) return null;
  for (const key of MEDIA_KEYS) {
    const text = value[key];
    if (typeof text === 'string' && text.trim()) return text.trim();
  }
  return null;
}

/** The first candidate that holds an address. */
export function pickFirstMediaUrl(...candidates: unknown[]): string | null {
  for (const candidate of candidates) {
    const url = coerceMediaFieldToString(candidate);
    if (url) return url;
  }
  return null;
}

/** The API base without its final "/api": where media paths and the realtime socket start. */
export function apiOriginFromApiBase(base: string | null | undefined): string {
  const trimmed = (base ?? '').trim().replace(/\/+$/, '');
  return trimmed === '/api' ? trimmed : trimmed.replace(/\/api$/, '');
}

/** Makes a media address absolute against the API base. Null when there is nothing to show. */
export function resolveMediaUri(value: unknown, apiBase: string): string | null {
  const text = String(value ?? '').trim();
  if (!text || /^https?:\/\//i.test(text) || text.startsWith('data:')) return text || null;
  if (text.startsWith('//')) return `https:${text}`;
  if (!apiBase) return text.startsWith('/') ? text : `/${text}`;

  const path = text.replace(/^\/+/, '');
  if (!path) return null;
  const fromOrigin = `${apiOriginFromApiBase(apiBase)}/${path}`;
  if (text.startsWith('/') || path.startsWith('api/')) return fromOrigin;
  try {
    return new URL(path, `${apiBase.trim().replace(/\/+$/, '')}/`).href;
  } catch {
    return fromOrigin;
  }
}
