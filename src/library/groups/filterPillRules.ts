import type { ViewStyle } from "react-native";
import type { Icon } from "#/design/icons/Icon";

/** The pill for new content, on every screen that has one. */
export const newFilterKey = "newFilter";

/** A pill that filters a collection. */
interface FilterPillDefinition<Item> {
  key: string;
  filterFunction: (item: Item) => boolean;
  nameProps: {
    singular: string;
    plural: string;
    /** The placeholder for the number in the plural text, such as "%amount%". */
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

/** The pills that match at least one item, with the number of matches. */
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

/** The items that match all selected pills. */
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
