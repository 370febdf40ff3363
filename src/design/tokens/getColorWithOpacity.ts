type Channels = readonly [red: number, green: number, blue: number];

const white: Channels = [255, 255, 255];

function readColor(color: string): Channels {
  const hex = /^#([0-9a-f]{2})([0-9a-f]{2})([0-9a-f]{2})/i.exec(color);
  const numbers = hex ?? /^rgba?\(\s*(\d+)\s*,\s*(\d+)\s*,\s*(\d+)/.exec(color);
  if (!numbers) return white;
  const [red, green, blue] = numbers.slice(1).map((part) => parseInt(part, hex ? 16 : 10));
  return [red ?? 255, green ?? 255, blue ?? 255];
}

/** Replaces the opacity of a hexadecimal or rgb colour. Any other one counts as white. */
export function getColorWithOpacity(color = "#FFFFFF", opacity: number): string {
  return `rgba(${[...readColor(color), opacity].join(", ")})`;
}
