import { View } from "react-native";
import { AppTextBoldSecondary, AppTextSecondary } from "#/design/text/AppText";
import { useAppText } from "#/texts/appText";

/** The user's address as plain text. */
export function OwnAddress({ email }: { email: string }) {
  return (
    <View>
      <AppTextBoldSecondary>{useAppText("email")}</AppTextBoldSecondary>
      <AppTextSecondary>{email}</AppTextSecondary>
    </View>
  );
}
