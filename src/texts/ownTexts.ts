import type { Culture } from "#/services/records";
import { selectUserLocale } from "#/state/settingsSection";
import { addSnackbarMessage } from "#/state/snackbarSection";
import { useAppSelector } from "#/state/storeAccess";
import { getStore } from "#/state/storeHandle";

/** Texts that the backend doesn't deliver, in the languages of the app. */
const ownTexts = {
  noPageTitle: {
    en: "There’s no page here",
    es: "Aquí no hay ninguna página",
    de: "Hier gibt es keine Seite",
    fr: "Il n’y a pas de page ici",
    sv: "Det finns ingen sida här",
    pt: "Não há nenhuma página aqui",
  },
  noPageMessage: {
    en: "The address may be misspelled, or the page has moved.",
    es: "Puede que la dirección esté mal escrita o que la página se haya movido.",
    de: "Vielleicht ist die Adresse falsch geschrieben, oder die Seite ist umgezogen.",
    fr: "L’adresse est peut-être mal écrite, ou la page a été déplacée.",
    sv: "Adressen kan vara felstavad, eller så har sidan flyttats.",
    pt: "O endereço pode estar escrito errado ou a página pode ter mudado de lugar.",
  },
  noAccessTitle: {
    en: "You have no access to this page",
    es: "No tienes acceso a esta página",
    de: "Sie haben keinen Zugang zu dieser Seite",
    fr: "Vous n’avez pas accès à cette page",
    sv: "Du har inte tillgång till den här sidan",
    pt: "Você não tem acesso a esta página",
  },
  noAccessMessage: {
    en: "Ask your organization’s administrator for access.",
    es: "Pide acceso al administrador de tu organización.",
    de: "Bitten Sie die Administration Ihrer Organisation um Zugang.",
    fr: "Demandez l’accès à l’administrateur de votre organisation.",
    sv: "Be din organisations administratör om tillgång.",
    pt: "Peça acesso ao administrador da sua organização.",
  },
  playlistGone: {
    en: "Somebody has removed this playlist.",
    es: "Alguien ha eliminado esta lista.",
    de: "Jemand hat diese Liste entfernt.",
    fr: "Quelqu’un a supprimé cette liste.",
    sv: "Någon har tagit bort den här listan.",
    pt: "Alguém removeu esta lista.",
  },
  notSavedYet: {
    en: "This device can’t save anything at the moment. Keep the app open: it goes on trying.",
    es: "Este dispositivo no puede guardar nada en este momento. Deja la aplicación abierta: lo sigue intentando.",
    de: "Dieses Gerät kann gerade nichts speichern. Lassen Sie die App offen: Sie versucht es weiter.",
    fr: "Cet appareil ne peut rien enregistrer pour le moment. Laissez l’application ouverte : elle continue d’essayer.",
    sv: "Enheten kan inte spara något just nu. Låt appen vara öppen: den fortsätter att försöka.",
    pt: "Este dispositivo não consegue salvar nada no momento. Deixe o aplicativo aberto: ele continua tentando.",
  },
  turnLeft: {
    en: "The recording was broken off. Please check the text.",
    es: "La grabación se interrumpió. Revise el texto.",
    de: "Die Aufnahme wurde unterbrochen. Bitte prüfen Sie den Text.",
    fr: "L’enregistrement a été interrompu. Vérifiez le texte.",
    sv: "Inspelningen avbröts. Kontrollera texten.",
    pt: "A gravação foi interrompida. Confira o texto.",
  },
  turnInterrupted: {
    en: "Something else took the microphone. Please check the text.",
    es: "Otra aplicación tomó el micrófono. Revise el texto.",
    de: "Das Mikrofon wurde anderweitig gebraucht. Bitte prüfen Sie den Text.",
    fr: "Le micro a été pris par autre chose. Vérifiez le texte.",
    sv: "Något annat tog över mikrofonen. Kontrollera texten.",
    pt: "Outra coisa passou a usar o microfone. Confira o texto.",
  },
  turnTooLong: {
    en: "That was too long. The last sentence may lack its end.",
    es: "Era demasiado largo. Puede que falte el final de la última frase.",
    de: "Das war zu lang. Dem letzten Satz fehlt vielleicht das Ende.",
    fr: "C’était trop long. Il manque peut-être la fin de la dernière phrase.",
    sv: "Det var för långt. Slutet av den sista meningen kan saknas.",
    pt: "Foi longo demais. Pode faltar o final da última frase.",
  },
  microphoneTaken: {
    en: "Something else needs the microphone, such as a call. Please try again afterwards.",
    es: "Otra cosa necesita el micrófono, por ejemplo una llamada. Inténtelo de nuevo después.",
    de: "Das Mikrofon wird anderweitig gebraucht, etwa für einen Anruf. Bitte versuchen Sie es danach noch einmal.",
    fr: "Le micro est pris par autre chose, par exemple un appel. Veuillez réessayer ensuite.",
    sv: "Något annat använder mikrofonen, till exempel ett samtal. Försök igen efteråt.",
    pt: "O microfone está sendo usado por outra coisa, como uma ligação. Tente novamente depois.",
  },
  noSoundOutput: {
    en: "This computer has no sound output. Please connect a loudspeaker or headphones.",
    es: "Este ordenador no tiene salida de sonido. Conecte un altavoz o unos auriculares.",
    de: "Dieser Computer hat keine Tonausgabe. Bitte schließen Sie einen Lautsprecher oder Kopfhörer an.",
    fr: "Cet ordinateur n’a pas de sortie audio. Veuillez brancher un haut-parleur ou un casque.",
    sv: "Datorn har ingen ljudutgång. Anslut en högtalare eller hörlurar.",
    pt: "Este computador não tem saída de som. Conecte um alto-falante ou fones de ouvido.",
  },
  notHeard: {
    en: "Somebody wasn’t heard. Please say it again.",
    es: "No se ha oído a alguien. Repítalo, por favor.",
    de: "Jemand wurde nicht gehört. Bitte sagen Sie es noch einmal.",
    fr: "Quelqu’un n’a pas été entendu. Veuillez répéter.",
    sv: "Någon hördes inte. Säg det igen.",
    pt: "Alguém não foi ouvido. Repita, por favor.",
  },
  lineSlow: {
    en: "The connection is slow. Please wait.",
    es: "La conexión es lenta. Espere, por favor.",
    de: "Die Verbindung ist langsam. Bitte warten Sie.",
    fr: "La connexion est lente. Veuillez patienter.",
    sv: "Anslutningen är långsam. Vänta.",
    pt: "A conexão está lenta. Aguarde.",
  },
  brokenOff: {
    en: "This was broken off.",
    es: "Esto quedó interrumpido.",
    de: "Das wurde abgebrochen.",
    fr: "Cela a été interrompu.",
    sv: "Det här avbröts.",
    pt: "Isto foi interrompido.",
  },
  translate: {
    en: "Translate",
    es: "Traducir",
    de: "Übersetzen",
    fr: "Traduire",
    sv: "Översätt",
    pt: "Traduzir",
  },
  notTranslated: {
    en: "This wasn’t translated. Please say it again.",
    es: "Esto no se ha traducido. Repítalo, por favor.",
    de: "Das wurde nicht übersetzt. Bitte sagen Sie es noch einmal.",
    fr: "Cela n’a pas été traduit. Veuillez répéter.",
    sv: "Det här översattes inte. Säg det igen.",
    pt: "Isto não foi traduzido. Repita, por favor.",
  },
  turnUnsure: {
    en: "Some words may be missing. Please check the text.",
    es: "Puede que falten palabras. Revise el texto.",
    de: "Vielleicht fehlen Wörter. Bitte prüfen Sie den Text.",
    fr: "Il manque peut-être des mots. Vérifiez le texte.",
    sv: "Några ord kan saknas. Kontrollera texten.",
    pt: "Podem faltar algumas palavras. Confira o texto.",
  },
  typeHere: {
    en: "Type here",
    es: "Escriba aquí",
    de: "Hier eintippen",
    fr: "Écrivez ici",
    sv: "Skriv här",
    pt: "Escreva aqui",
  },
} as const;

type OwnText = keyof typeof ownTexts;

function lookUp(key: OwnText, locale: Culture | undefined): string {
  const texts: Record<string, string> & { en: string } = ownTexts[key];
  return texts[locale?.split("-")[0] ?? "en"] ?? texts.en;
}

export const useOwnText = (key: OwnText): string => lookUp(key, useAppSelector(selectUserLocale));

export const ownTextNow = (key: OwnText): string =>
  lookUp(key, selectUserLocale(getStore().getState()));

/** Shows a notice. */
export function showOwnNotice(key: OwnText): void {
  getStore().dispatch(addSnackbarMessage({ message: ownTextNow(key) }));
}
