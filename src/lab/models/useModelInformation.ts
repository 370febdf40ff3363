/*
 * Builds a function that opens a dialog about a model: its purposes and languages, and a button to
 * its publisher if it names a source. Nothing is opened until the returned function is called.
 */
import type { ModelWorkflow, OfflineModel } from "#/offline/catalogue/offlineModel";
import type { OfflineTextKey } from "#/offline/texts/offlineEnglish";
import { useOfflineText } from "#/offline/texts/useOfflineText";
import { showDialog } from "#/platform/dialog";
import { openLink } from "#/platform/links";

/**
 * The `Record` type forces a text for each workflow, so a new one can't be forgotten.
 */
const workflowTexts: Record<ModelWorkflow, OfflineTextKey> = {
  "speech-input": "offline_speechInput",
  "typed-input": "offline_typedInput",
  translation: "offline_translationTask",
  "speech-output": "offline_speechOutput",
};

/** Gives what shows a model's purpose and languages, and leads to its publisher. */
export function useModelInformation({ name, workflows, languages, source }: OfflineModel) {
  const text = useOfflineText();
  return () => {
    const purpose = workflows.map((workflow) => text(workflowTexts[workflow])).join(" · ");
    // An empty list means that the model isn't bound to certain languages, not that it serves
    // none.
    const served =
      languages.length > 0
        ? text("offline_languages", { languages: languages.join(", ") })
        : text("offline_allLanguages");
    const publisher = {
      text: text("offline_publisher"),
      // A link that can't be opened is ignored silently.
      onPress: () => void openLink(source).catch(() => undefined),
    };
    showDialog({
      title: name,
      message: [purpose, served].filter(Boolean).join("\n\n"),
      buttons: [
        { text: text("accessibility_close"), style: "cancel" },
        ...(source ? [publisher] : []),
      ],
      cancelable: true,
    });
  };
}
