export interface TextFont {
  fontSize: number;
  fontWeight?: string;
  fontFamily?: string;
}
