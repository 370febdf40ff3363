import { selectCurrentClinic } from "#/organization/accountSection";
import { useAppSelector } from "#/state/storeAccess";
import { fillPlaceholders, useAppText } from "#/texts/appText";

/** Says of a playlist that it belongs to the clinic. */
export function useClinicByline(): string {
  const name = useAppSelector(selectCurrentClinic)?.username;
  const byline = useAppText("playlistsByOrganizationName");
  const sharedLists = useAppText("sharedLists");
  return name ? fillPlaceholders(byline, { organization_name: name }) : sharedLists;
}
