import { StackActions, useNavigation, useRoute, type RouteProp } from "@react-navigation/native";
import { useEffect, useRef } from "react";
import { Page } from "#/design/page/Page";
import type { AppNavigation, RouteParams } from "#/routes/params";
import { Routes } from "#/routes/routes";
import { useAppText } from "#/texts/appText";
import { getServicesOfKind, InterpreterServiceType } from "./interpreterServiceRules";
import { InterpreterServiceTypeSceneCard } from "./InterpreterServiceTypeSceneCard";
import { NoInterpreterServices } from "./NoInterpreterServices";
import { useInterpreterServices } from "./useInterpreterServices";
import { sameId } from "#/services/sameId";

const titleKeys = {
  Planned: "interpreterService_plannedTitle",
  Urgent: "interpreterService_urgentTitle",
  Emergency: "interpreterService_emergencyTitle",
} as const;

/** The interpreter services of one type. */
export function InterpreterServiceTypeScene() {
  const navigation = useNavigation<AppNavigation>();
  const { params } = useRoute<RouteProp<RouteParams, "InterpreterService">>();
  const { serviceType, customTypeId } = params ?? {};
  const { interpreterServices, customInterpreterServiceTypes } = useInterpreterServices();
  const services = getServicesOfKind(interpreterServices, serviceType ?? "", customTypeId);

  // An address typed by hand may name no type.
  const isKind = serviceType !== undefined && Object.hasOwn(InterpreterServiceType, serviceType);
  useEffect(() => {
    if (!isKind) navigation.dispatch(StackActions.replace(Routes.InterpreterServices));
  }, [isKind, navigation]);

  const isBuiltIn = serviceType !== undefined && Object.hasOwn(titleKeys, serviceType);
  const builtInTitle = useAppText(
    isBuiltIn ? titleKeys[serviceType as keyof typeof titleKeys] : undefined,
  );
  const customTitle = customInterpreterServiceTypes.find(({ id }) =>
    sameId(id, customTypeId),
  )?.title;
  const title = serviceType === InterpreterServiceType.Custom ? customTitle : builtInTitle;

  const hasTitle = useRef(false);
  useEffect(() => {
    if (hasTitle.current || !title) return;
    hasTitle.current = true;
    navigation.setOptions({ headerTitle: title });
  }, [navigation, title]);

  return (
    <Page edgeToEdge title={title} gap={20}>
      {services.map((service, index) => (
        <InterpreterServiceTypeSceneCard
          key={service.id}
          index={index}
          title={service.name}
          description={service.description}
          websiteUri={service.websiteUri}
          moreInfoUri={service.moreInfoUri}
          contactDetails={service.contactDetails}
        />
      ))}
      {isKind && services.length === 0 && <NoInterpreterServices />}
    </Page>
  );
}
