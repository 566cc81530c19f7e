/** Two tags are the same in any letter case. */
export const hasTag = (tags: readonly string[], tag: string): boolean =>
  tags.some((one) => one.toLowerCase() === tag.toLowerCase());

/** The tags with that one on or off; the same list where it is so already. */
export function withTag(tags: string[], tag: string, isOn: boolean): string[] {
  if (hasTag(tags, tag) === isOn) return tags;
  return isOn ? [...tags, tag] : tags.filter((one) => !hasTag([one], tag));
}
