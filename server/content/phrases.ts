/*
 * Holds the sample phrases with their wordings by culture, and the word pairs for a further series
 * about painful places. Ids connect the data: questions point to their replies, while playlists
 * and highlights name phrases by id. The numbers are grouped, with questions from 101, replies
 * from 201, one more question at 301 and the painful places from 401. A culture is simply absent
 * where a phrase has no translation, so code that reads the texts must expect gaps.
 */
import type { Culture } from "../../src/services/records";

/** One text for all patients, or one for each gender. */
export type Wording = string | { M?: string; F?: string; N?: string };

/**
 * Only the id and the texts are required. Optional fields are left out where they don't apply, so
 * most entries stay short, and phraseIn sends false for a flag that a record lacks.
 */
export interface SamplePhrase {
  /**
   * Must be unique across the whole list, replies included, because lookups by id such as the one
   * in highlightIn take the first match. The numbers 401 to 425 belong to painfulPlaces, one for
   * each of its 25 pairs.
   */
  id: number;
  /**
   * Keys are full culture codes such as "es-ES", spelled as in the language list. Phrase 106
   * exists only in Spanish and 104 only in English, German and French. A wording may differ by
   * gender in one culture and not in another: 102 has M and F in Spanish but a single text in
   * German. Phrase 107 also has N in Spanish, while 112 has only M and F, so N can't be relied on.
   */
  texts: Record<Culture, Wording>;
  /**
   * One text for each culture, without forms for gender. Phrase 109 has instructions in the same
   * ten cultures as its texts, so each translation comes with one.
   */
  instructions?: Record<Culture, string>;
  /**
   * Addresses with the placeholder {origin} in place of the server's address. A phrase can have
   * more than one: 109 has an SVG and a PNG file.
   */
  images?: string[];
  /**
   * Ids of phrases in this same list, in order: 101 leads to 201 and 202, and 111 to 203 and 204.
   * These replies have texts in each culture that their question has, so a culture added to a
   * question should be added to its replies as well.
   */
  replies?: number[];
  /**
   * Keys of the packages that the phrase belongs to, such as "kids" for 105. Organizations select
   * packages by the same keys, but in one string with commas, as in "kids,md-free" for
   * organization 4.
   */
  packages?: string[];
  /**
   * The type allows only true, so a phrase that isn't sensitive leaves the field out. The same
   * holds for the two flags below.
   */
  sensitive?: true;
  /**
   * Set for 111, which asks for a number from 0 to 10 and has the two ends of that scale as its
   * replies.
   */
  isEvaluationPhrase?: true;
  /**
   * Doesn't depend on replies: 101 has both this flag and fixed replies, while 110 has the flag
   * alone.
   */
  supportsLiveTranslateReply?: true;
}

/** Recordings that are missing on purpose. */
export const missingRecordings = ["ar109m"];
/**
 * Counts for a whole culture, unlike the single entries above. The phrases still have their texts
 * in "fa-AF"; that language has no machine voice in the language list either.
 */
export const culturesWithoutRecordings = ["fa-AF"];

// Samples to try the app with, not checked for use with patients.
export const phrases: SamplePhrase[] = [
  {
    id: 101,
    replies: [201, 202],
    supportsLiveTranslateReply: true,
    texts: {
      "en-US": "Where does it hurt?",
      "es-ES": "¿Dónde le duele?",
      "so-SO": "Halkee baa ku xanuunaya?",
      "de-DE": "Wo tut es weh?",
      "fr-FR": "Où avez-vous mal ?",
      "sv-SE": "Var gör det ont?",
      "ar-SA": { M: "أين تشعر بالألم؟", F: "أين تشعرين بالألم؟" },
      "pt-PT": "Onde lhe dói?",
      "my-MM": "ဘယ်နေရာမှာ နာနေပါသလဲ။",
      "fa-AF": "کجای تان درد می‌کند؟",
    },
  },
  {
    id: 102,
    texts: {
      "en-US": "Are you tired?",
      "es-ES": { M: "¿Está cansado?", F: "¿Está cansada?" },
      "so-SO": "Ma daallan tahay?",
      "de-DE": "Sind Sie müde?",
      "fr-FR": "Ressentez-vous de la fatigue ?",
      "sv-SE": "Är du trött?",
      "ar-SA": { M: "هل أنت متعب؟", F: "هل أنتِ متعبة؟" },
      "pt-PT": "Sente cansaço?",
      "my-MM": "ပင်ပန်းနေပါသလား။",
      "fa-AF": "آیا خسته هستید؟",
    },
  },
  {
    id: 103,
    sensitive: true,
    texts: {
      "en-US": "Have you taken any drugs?",
      "es-ES": "¿Ha tomado drogas?",
      "so-SO": "Ma isticmaashay wax daroogo ah?",
      "de-DE": "Haben Sie Drogen genommen?",
      "fr-FR": "Avez-vous pris de la drogue ?",
      "sv-SE": "Har du tagit några droger?",
      "ar-SA": { M: "هل تعاطيتَ أي مخدرات؟", F: "هل تعاطيتِ أي مخدرات؟" },
      "pt-PT": "Consumiu alguma droga?",
      "my-MM": "မူးယစ်ဆေးဝါး သုံးထားပါသလား။",
      "fa-AF": "آیا مواد مخدر مصرف کرده‌اید؟",
    },
  },
  {
    id: 104,
    texts: {
      "en-US": "Please wait outside.",
      "de-DE": "Bitte warten Sie draußen.",
      "fr-FR": "Veuillez attendre dehors.",
    },
  },
  {
    id: 105,
    packages: ["kids"],
    texts: {
      "en-US": "Take this with water.",
      "es-ES": "Tómelo con agua.",
      "de-DE": "Nehmen Sie das mit Wasser ein.",
      "fr-FR": "Prenez ceci avec de l’eau.",
    },
  },
  { id: 106, texts: { "es-ES": "Solo en español." } },
  {
    id: 107,
    texts: {
      "en-US": "Are you allergic to penicillin?",
      "es-ES": {
        M: "¿Es alérgico a la penicilina?",
        F: "¿Es alérgica a la penicilina?",
        N: "¿Tiene alergia a la penicilina?",
      },
      "de-DE": "Sind Sie allergisch gegen Penicillin?",
      "fr-FR": "Avez-vous une allergie à la pénicilline ?",
    },
  },
  {
    id: 108,
    texts: {
      "en-US": "Are you nervous?",
      "es-ES": { M: "¿Está nervioso?", F: "¿Está nerviosa?", N: "¿Siente nervios?" },
      "de-DE": "Sind Sie nervös?",
      "fr-FR": "Ressentez-vous de la nervosité ?",
    },
  },
  {
    id: 109,
    images: ["{origin}/files/images/chair.svg", "{origin}/files/images/chair-side.png"],
    texts: {
      "en-US": "Please sit on this chair.",
      "es-ES": "Siéntese en esta silla, por favor.",
      "so-SO": "Fadlan ku fadhiiso kursigan.",
      "de-DE": "Bitte setzen Sie sich auf diesen Stuhl.",
      "fr-FR": "Asseyez-vous sur cette chaise, s’il vous plaît.",
      "sv-SE": "Sätt dig på den här stolen, tack.",
      "ar-SA": { M: "من فضلك اجلس على هذا الكرسي.", F: "من فضلكِ اجلسي على هذا الكرسي." },
      "pt-PT": "Sente-se nesta cadeira, por favor.",
      "my-MM": "ကျေးဇူးပြုပြီး ဒီကုလားထိုင်မှာ ထိုင်ပါ။",
      "fa-AF": "لطفاً روی این چوکی بنشینید.",
    },
    instructions: {
      "en-US": "Point at the chair.",
      "es-ES": "Señale la silla.",
      "so-SO": "Farta ku fiiq kursiga.",
      "de-DE": "Zeigen Sie auf den Stuhl.",
      "fr-FR": "Montrez la chaise du doigt.",
      "sv-SE": "Peka på stolen.",
      "ar-SA": "أشر إلى الكرسي.",
      "pt-PT": "Aponte para a cadeira.",
      "my-MM": "ကုလားထိုင်ကို လက်ညှိုးထိုးပြပါ။",
      "fa-AF": "به چوکی اشاره کنید.",
    },
  },
  {
    id: 110,
    supportsLiveTranslateReply: true,
    texts: {
      "en-US": "Describe your pain.",
      "es-ES": "Describa su dolor.",
      "de-DE": "Beschreiben Sie Ihre Schmerzen.",
      "fr-FR": "Décrivez votre douleur.",
    },
  },
  {
    id: 111,
    isEvaluationPhrase: true,
    replies: [203, 204],
    texts: {
      "en-US": "How strong is your pain from 0 to 10?",
      "es-ES": "¿Cuánto le duele, de 0 a 10?",
      "de-DE": "Wie stark sind Ihre Schmerzen von 0 bis 10?",
      "fr-FR": "Quelle est l’intensité de votre douleur, de 0 à 10 ?",
    },
  },
  {
    id: 112,
    texts: {
      "en-US": "Do you have pain?",
      "es-ES": { M: "¿Está dolorido?", F: "¿Está dolorida?" },
      "de-DE": "Haben Sie Schmerzen?",
      "fr-FR": "Avez-vous des douleurs ?",
    },
  },
  {
    id: 201,
    texts: {
      "en-US": "In my chest",
      "es-ES": "En el pecho",
      "so-SO": "Xabadka ayaa i xanuunaya",
      "de-DE": "In der Brust",
      "fr-FR": "Dans la poitrine",
      "sv-SE": "I bröstet",
      "ar-SA": { M: "في صدري", F: "في صدري" },
      "pt-PT": "No peito",
      "my-MM": "ရင်ဘတ်မှာ",
      "fa-AF": "در سینه‌ام",
    },
  },
  {
    id: 202,
    texts: {
      "en-US": "In my stomach",
      "es-ES": "En el estómago",
      "so-SO": "Caloosha ayaa i xanuunaysa",
      "de-DE": "Im Bauch",
      "fr-FR": "Dans le ventre",
      "sv-SE": "I magen",
      "ar-SA": { M: "في معدتي", F: "في معدتي" },
      "pt-PT": "No estômago",
      "my-MM": "ဗိုက်မှာ",
      "fa-AF": "در شکمم",
    },
  },
  {
    id: 203,
    texts: {
      "en-US": "No pain",
      "es-ES": "Sin dolor",
      "de-DE": "Keine Schmerzen",
      "fr-FR": "Aucune douleur",
    },
  },
  {
    id: 204,
    texts: {
      "en-US": "The worst pain",
      "es-ES": "El peor dolor",
      "de-DE": "Der schlimmste Schmerz",
      "fr-FR": "La pire douleur",
    },
  },
  {
    id: 301,
    texts: {
      "en-US": "Do you understand?",
      "es-ES": "¿Me entiende?",
      "so-SO": "Ma fahantay?",
      "de-DE": "Verstehen Sie mich?",
      "fr-FR": "Est-ce que vous comprenez ?",
      "sv-SE": "Förstår du?",
      "ar-SA": { M: "هل تفهمني؟", F: "هل تفهمينني؟" },
      "pt-PT": "Compreende?",
      "my-MM": "နားလည်ပါသလား။",
      "fa-AF": "آیا می‌فهمید؟",
    },
  },
];

/** Phrases 401 to 425 ask for pain in each of these places: English, Spanish. */
export const painfulPlaces: [english: string, spanish: string][] = [
  ["head", "la cabeza"],
  ["neck", "el cuello"],
  ["shoulder", "el hombro"],
  ["arm", "el brazo"],
  ["elbow", "el codo"],
  ["hand", "la mano"],
  ["finger", "el dedo"],
  ["chest", "el pecho"],
  ["back", "la espalda"],
  ["stomach", "el estómago"],
  ["hip", "la cadera"],
  ["leg", "la pierna"],
  ["knee", "la rodilla"],
  ["ankle", "el tobillo"],
  ["foot", "el pie"],
  ["toe", "el dedo del pie"],
  ["eye", "el ojo"],
  ["ear", "el oído"],
  ["nose", "la nariz"],
  ["mouth", "la boca"],
  ["tooth", "el diente"],
  ["throat", "la garganta"],
  ["jaw", "la mandíbula"],
  ["wrist", "la muñeca"],
  ["skin", "la piel"],
];
