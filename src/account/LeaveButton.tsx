import { StyleSheet } from "react-native";
import { useSignOut } from "#/account/authSection";
import { TextButton } from "#/design/buttons/TextButton";
import { useAppText } from "#/texts/appText";

/** Signs out. For screens that stand in front of the app. */
export function LeaveButton() {
  const { signOutAndClearData } = useSignOut();
  return (
    <TextButton
      text={useAppText("signOut")}
      buttonVariation="secondary"
      textStyle={styles.plain}
      onPress={() => signOutAndClearData()}
    />
  );
}

const styles = StyleSheet.create({ plain: { textDecorationLine: "none" } });
