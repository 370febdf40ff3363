import ExternalLink from "lucide-react-native/icons/external-link";
import type { ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { TextButton } from "#/design/buttons/TextButton";
import { AppTextBoldSecondary, AppTextHeaderBold, AppTextSecondary } from "#/design/text/AppText";
import { atomColors } from "#/design/tokens/atomColors";
import { atomShadows } from "#/design/tokens/atomShadows";
import { designSystemSizes } from "#/design/tokens/sizes";
import { openInAppBrowser } from "#/platform/links";
import type { InterpreterService } from "#/services/records";
import { amplitudeLogger, AmplitudeLogTypes } from "#/services/telemetry/amplitudeLogger";
import { useAppText } from "#/texts/appText";
import { openNumberInPhoneApp } from "./openNumberInPhoneApp";
import { getPageAddress } from "./pageAddress";

type Way = "website" | "phone" | "info";

const logPress = (type: Way) =>
  void amplitudeLogger.log(AmplitudeLogTypes.INTERPRETER_SERVICE_PRESSED, { type });

interface CardProps extends Pick<
  InterpreterService,
  "description" | "websiteUri" | "moreInfoUri" | "contactDetails"
> {
  title: string;
  index: number;
}

/** One interpreter service with every way to reach it. */
export function InterpreterServiceTypeSceneCard(props: CardProps) {
  const { title, description, websiteUri, moreInfoUri, contactDetails, index } = props;
  const phoneTitle = useAppText("interpreterService_phoneNumberTitle");
  return (
    <View style={styles.card} role="group" aria-label={title}>
      <AppTextHeaderBold
        role="heading"
        aria-level={2}
        numberOfLines={2}
        ellipsizeMode="tail"
        adjustsFontSizeToFit={false}
      >
        {`${index + 1}. ${title}`}
      </AppTextHeaderBold>
      {description ? <AppTextSecondary style={styles.pale}>{description}</AppTextSecondary> : null}
      <PageLine
        title={useAppText("interpreterService_websiteTitle")}
        titleSize={1.25}
        uri={websiteUri}
        type="website"
      />
      {contactDetails?.map(({ phoneNumber, contactHours }, position) => (
        <View key={`${phoneNumber} ${position}`}>
          <Line title={phoneTitle} titleSize={1.25}>
            <TextButton
              text={phoneNumber}
              textStyle={styles.number}
              onPress={() => {
                logPress("phone");
                openNumberInPhoneApp(phoneNumber);
              }}
            />
          </Line>
          {contactHours ? (
            <AppTextSecondary style={styles.pale}>{contactHours}</AppTextSecondary>
          ) : null}
        </View>
      ))}
      <PageLine
        title={useAppText("interpreterService_moreInfoTitle")}
        uri={moreInfoUri}
        type="info"
      />
    </View>
  );
}

interface LineProps {
  title: string;
  titleSize?: number;
}

function Line({ title, titleSize, children }: LineProps & { children: ReactNode }) {
  return (
    <View style={styles.line}>
      <AppTextBoldSecondary fontSizeMultiplier={titleSize} style={styles.label}>
        {title}
      </AppTextBoldSecondary>
      <View style={styles.way}>{children}</View>
    </View>
  );
}

function PageLine({ uri, type, ...line }: LineProps & { uri?: string; type: Way }) {
  const open = useAppText("link_open");
  const address = getPageAddress(uri);
  if (!address) return null;
  return (
    <Line {...line}>
      <TextButton
        text={open}
        accessibilityLabel={open}
        icon={ExternalLink}
        onPress={() => {
          logPress(type);
          openInAppBrowser(address).catch(() => {});
        }}
      />
    </Line>
  );
}

const styles = StyleSheet.create({
  card: {
    marginHorizontal: designSystemSizes.layout.insetGutter,
    padding: 20,
    gap: 12,
    borderRadius: 12,
    backgroundColor: atomColors.N20Cultured,
    ...atomShadows.three,
  },
  pale: { color: atomColors.N70DavysGray },
  line: { flexDirection: "row", flexWrap: "wrap", alignItems: "center", columnGap: 16 },
  label: { flexShrink: 1 },
  // A long number wraps, so that none of its digits is cut off.
  way: { flexShrink: 1 },
  number: { textAlign: "auto" },
});
