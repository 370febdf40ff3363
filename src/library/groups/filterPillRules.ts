import type { ViewStyle } from "react-native";
import type { Icon } from "#/design/icons/Icon";

/** The pill for new content, on every screen that has one. */
export const newFilterKey = "newFilter";

/** A pill that narrows a collection to the items that pass its test. */
interface FilterPillDefinition<Item> {
  key: string;
  filterFunction: (item: Item) => boolean;
  nameProps: {
    singular: string;
    plural: string;
    /** Where the plural holds the number: "%amount%". */
    pluralAmountSubstitutionKey?: string;
  };
  selectedStyle?: ViewStyle;
  defaultStyle?: ViewStyle;
  textColor?: string;
  selectedTextColor?: string;
  icon?: Icon;
}

interface AvailableFilterPill {
  key: string;
  label: string;
}

/** In the order in which the pills are offered. */
export type FilterPillDefinitions<Item> = ReadonlyMap<string, FilterPillDefinition<Item>>;

export const definePills = <Item>(
  definitions: readonly FilterPillDefinition<Item>[],
): FilterPillDefinitions<Item> => new Map(definitions.map((pill) => [pill.key, pill]));

/** The pills that some item passes, each with their number. */
export function getAvailableFilterPills<Item>(
  definitions: FilterPillDefinitions<Item>,
  items: readonly Item[],
): AvailableFilterPill[] {
  return [...definitions.values()].flatMap(({ key, filterFunction, nameProps }) => {
    const count = items.filter(filterFunction).length;
    if (count === 0) return [];
    const { singular, plural, pluralAmountSubstitutionKey } = nameProps;
    if (count === 1) return [{ key, label: singular }];
    const label = pluralAmountSubstitutionKey
      ? plural.replace(pluralAmountSubstitutionKey, () => String(count))
      : plural;
    return [{ key, label }];
  });
}

/** What is left when every selected pill has its say. */
export const applyFilterPills = <Item>(
  definitions: FilterPillDefinitions<Item>,
  selectedKeys: readonly string[],
  items: Item[],
): Item[] =>
  selectedKeys.length === 0
    ? items
    : items.filter((item) =>
        selectedKeys.every((key) => definitions.get(key)?.filterFunction(item) ?? true),
      );
