/** The files of the browser's stand-in for the cache folder. They live as long as the page. */
export const cachedBlobs = new Map<string, Blob>();

export const CACHE_DIR = 'cache:///';

/** Reads an address of any kind that the browser build hands around: "cache:///…", "blob:…", "data:…", a web address. */
export async function readBlob(uri: string): Promise<Blob> {
  if (uri.startsWith(CACHE_DIR)) {
    const blob = cachedBlobs.get(uri);
    if (!blob) throw new Error(`No such file: ${uri}`);
    return blob;
  }
  const response = await fetch(uri);
  if (!response.ok) throw new Error(`Could not read ${uri}: HTTP ${response.status}`);
  return response.blob();
}
