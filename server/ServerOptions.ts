export interface ServerOptions {
  /** 0 takes any free port. */
  port?: number;
  apiToken?: string;
  /** Turns on the `/_control` requests, by which tests steer the server. */
  control?: boolean;
  /** The number of generated phrases, to measure with a library of realistic size. */
  extraPhrases?: number;
  webRoot?: string;
  /** The file that keeps sessions over a restart. */
  sessionsFile?: string;
  /** Called with each code that a real server would mail. */
  onMail?: (email: string, code: string) => void;
}
