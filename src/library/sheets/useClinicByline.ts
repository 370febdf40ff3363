import { selectCurrentClinic } from "#/organization/accountSection";
import { useAppSelector } from "#/state/storeAccess";
import { fillPlaceholders, useAppText } from "#/texts/appText";

/** Says of a playlist that it belongs to the clinic. */
export function useClinicByline(): string {
  const clinic = useAppSelector(selectCurrentClinic);
  return fillPlaceholders(useAppText("playlistsByOrganizationName"), {
    organization_name: clinic?.username ?? "",
  });
}
