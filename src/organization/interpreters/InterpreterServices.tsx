import { useFocusEffect, useNavigation } from "@react-navigation/native";
import { useCallback } from "react";
import { useAppSelector } from "#/state/storeAccess";
import { MediumCard } from "#/design/cards/MediumCard";
import { Page } from "#/design/page/Page";
import { selectCurrentOrganization } from "#/organization/accountSection";
import type { AppNavigation } from "#/routes/params";
import { Routes } from "#/routes/routes";
import { useAppText } from "#/texts/appText";
import {
  getOfferedCustomTypes,
  getServicesOfKind,
  InterpreterServiceType,
} from "./interpreterServiceRules";
import { InterpreterServiceTypeIcon, renderCustomIcon } from "./InterpreterServiceTypeIcon";
import { NoInterpreterServices } from "./NoInterpreterServices";
import { useInterpreterServices } from "./useInterpreterServices";
import type { Id } from "#/services/records";

const builtInKinds = [
  {
    type: InterpreterServiceType.Planned,
    titleKey: "interpreterService_plannedTitle",
    descriptionKey: "interpreterService_plannedDescription",
  },
  {
    type: InterpreterServiceType.Urgent,
    titleKey: "interpreterService_urgentTitle",
    descriptionKey: "interpreterService_urgentDescription",
  },
  {
    type: InterpreterServiceType.Emergency,
    titleKey: "interpreterService_emergencyTitle",
    descriptionKey: "interpreterService_emergencyDescription",
  },
] as const;

/** The types of interpreter services that the organization offers. */
export function InterpreterServices() {
  const organization = useAppSelector(selectCurrentOrganization);
  const navigation = useNavigation<AppNavigation>();
  const {
    interpreterServices,
    customInterpreterServiceTypes,
    showTab,
    getInterpreterServices,
    getCustomInterpreterServiceTypes,
  } = useInterpreterServices();

  useFocusEffect(
    useCallback(() => {
      if (organization?.id === undefined) return;
      getInterpreterServices(organization.id);
      getCustomInterpreterServiceTypes(organization.id);
    }, [organization, getInterpreterServices, getCustomInterpreterServiceTypes]),
  );

  const navigateToInterpreterServiceType = (
    serviceType: InterpreterServiceType,
    customTypeId?: Id,
  ) => navigation.navigate(Routes.InterpreterService, { serviceType, customTypeId });

  return (
    <Page title={useAppText("interpreterService_title")}>
      {showTab ? (
        <>
          {getOfferedCustomTypes(interpreterServices, customInterpreterServiceTypes).map((type) => (
            <MediumCard
              key={type.id}
              title={type.title}
              description={type.description}
              icon={renderCustomIcon(type)}
              onPress={() =>
                navigateToInterpreterServiceType(InterpreterServiceType.Custom, type.id)
              }
            />
          ))}
          {builtInKinds
            .filter(({ type }) => getServicesOfKind(interpreterServices, type).length > 0)
            .map((kind) => (
              <BuiltInCard
                key={kind.type}
                kind={kind}
                onPress={() => navigateToInterpreterServiceType(kind.type)}
              />
            ))}
        </>
      ) : (
        <NoInterpreterServices />
      )}
    </Page>
  );
}

interface BuiltInCardProps {
  kind: (typeof builtInKinds)[number];
  onPress: () => void;
}

function BuiltInCard({ kind, onPress }: BuiltInCardProps) {
  return (
    <MediumCard
      title={useAppText(kind.titleKey)}
      description={useAppText(kind.descriptionKey)}
      icon={<InterpreterServiceTypeIcon icon={kind.type} />}
      onPress={onPress}
    />
  );
}
