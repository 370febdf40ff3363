import type { AppTextKey } from "./AppTextKey";

/**
 * English texts of alerts and signed-out screens, for when no texts could be loaded.
 * A text here counts as found in every language, so none that switches a feature may stand here.
 */
export const builtInTexts: Readonly<Partial<Record<AppTextKey, string>>> = {
  // Alerts, gates and their buttons
  alertTitleImportant: "Important",
  premiumBuyFailure: "Something went wrong. Try again, or restart the app if it keeps happening.",
  networkError: "You seem to be offline. Check your internet connection and try again.",
  genericError_withTryAgain: "Something went wrong. Please try again.",
  clinicUnknownError: "That didn’t work. Check your internet connection and try again.",
  tryAgain: "Try again",
  ok: "OK",
  cancel: "Cancel",
  done: "Done",
  continue: "Continue",
  notNow: "Not now",
  signOut: "Sign out",

  // Header and other controls without visible text
  accessibility_clearInput: "Clear",
  accessibility_close: "Close",
  accessibility_goBack: "Go back",
  accessibility_next: "Next",
  accessibility_previous: "Previous",
  aboutChangeLanguage: "Change app language",

  // Landing screen
  pitchSlide_AITranslation: "Talk with your patients through live translation",
  pitchSlide_checkTranslationAccuracy: "Check how accurate a translation is",
  pitchSlide_manageRoutineCare: "Manage routine care with verified phrases",
  landingScreen_registerForFree: "Create free account",
  disclaimerConfirmationImplicit:
    "By continuing, you accept the <link>terms</link> and the <link>privacy policy</link>.",

  // Signing in
  login: "Sign in",
  usernameOrEmail: "Email or username",
  email: "Email",
  password: "Password",
  or: "or",
  login_missingUsername: "Enter your email address or username.",
  login_missingPassword: "Enter your password.",
  login_forgotPassword: "Forgot your password?",
  noAccountQuestionText: "Don’t have an account yet?",
  createAccount: "Create account",
  sso_continueWithProvider: "Continue with %provider_name%",
  googleLogin: "Sign in with Google",
  microsoftLogin: "Sign in with Microsoft",
  appleLogin: "Sign in with Apple",
  login_withSso: "Sign in with single sign-on",
  login_continueWithSso: "Continue with %organization_name%",
  login_ssoRequiredDescription: "Your organization requires you to sign in this way.",
  login_havingTroubleLoggingIn: "Trouble signing in?",
  login_continueWithPassword: "Continue with password",
  login_organizationSsoDomainNotRegistered:
    "Single sign-on isn’t set up for this address. Check it or contact your administrator.",
  organizationSsoRequired:
    "Your organization requires single sign-on. Sign in with your work email address.",

  // Why signing in failed, or why the last session ended
  verifyLoginError: "You are signed out.",
  incorrectPasswordError: "That password isn’t right. Try again or reset your password.",
  accountNotFoundError:
    "We couldn’t find this account or organization. Check your details or contact your administrator.",
  accountDeactivatedError:
    "This account or organization has been deactivated. Please contact your administrator.",
  accountDuplicateError:
    "There is already an account with this email address. Sign in instead, or use another address.",
  email_AlreadyLinked: "Another account already uses this email address. Try a different one.",
  userInfoComplement_emailChangedLogOutReason:
    "Your email address has been changed. Please sign in again.",
  accountSettings_deleteAccountCompletedHeader: "Your account has been deleted",

  // Creating an account
  loginPrompt_titleText: "Already have an account?",
  register_invalidEmail: "Enter a valid email address, such as name@example.com.",
  register_suggestWorkMail: "If you can, use your work email address.",
  createPassword: "Create a password",

  // Codes and passwords
  verifyEmail: "Verify your email",
  codeVerification_description: "Enter the 6-digit code that we sent to",
  codeVerification_invalidCode: "This code isn’t right. Check it and try again.",
  codeVerification_expiredCode: "This code has expired. Ask for a new one and try again.",
  codeVerification_resendCodeLinkText: "No code? <link>Send again</link>",
  resetPassword_header: "Reset password",
  resetPassword_description:
    "Enter your email address. We’ll send you a code, and then you can choose a new password.",
  invalidEmail: "Enter a valid email address, such as name@example.com.",
  portal_accountNewPassword: "New password",
  portal_accountConfirmNewPassword: "Repeat new password",
  portal_accountPasswordChanged: "Your password has been changed",
  portal_recoveryErrorPasswordMatch: "The passwords don’t match.",
  password_complexityDescription: "Use at least 8 characters, and at least 4 different ones.",
  password_complexityError: "Your password needs at least 4 different characters.",
  password_lengthError: "Your password needs at least 8 characters.",

  // App language, and feedback when a language is missing
  appLanguage: "App language",
  search_languagePlaceholder: "Search languages",
  search_resultsHeader: "Results",
  verifiedLanguages: "Languages with verified phrases",
  languageSelector_recentHeader: "Recently used",
  languageSelector_emptyStateHeader: "No languages found",
  languageSelector_emptyStateBody: "Missing a language?",
  languageSelector_emptyStateLink: "Ask for it",
  selectPatientGender: "Is the patient male or female?",
  selectTargetGenderTitle: "Is the patient male or female?",
  male: "Male",
  female: "Female",
  feedbackTitle: "Feedback",
  feedbackInputPlaceholder: "Tell us more",
  feedbackEmailDisclaimer: "Leave your email address if you’d like an answer.",
  feedbackEmailPlaceholder: "Email (optional)",
  feedbackSubmit: "Send",
  feedbackThanks: "Thank you for your feedback!",
};
