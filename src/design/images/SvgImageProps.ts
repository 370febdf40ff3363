export interface SvgImageProps {
  uri: string;
  width: number;
  height: number;
  /** The drawing's current colour. */
  color?: string;
  onError?: (error: unknown) => void;
}
