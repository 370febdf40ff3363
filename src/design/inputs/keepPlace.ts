import type { TextInput } from "react-native";

/** Keeps the cursor where it is while the text before it loses so many signs. Phones do that by themselves. */
export function keepPlace(_field: TextInput | null, _lostSigns: number): void {}
