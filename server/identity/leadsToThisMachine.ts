/** Whether an address leads to this machine. Codes are sent nowhere else. */
export function leadsToThisMachine(address: string): boolean {
  if (!URL.canParse(address)) return false;
  const { protocol, hostname, hash, username, password } = new URL(address);
  return (
    (protocol === "http:" || protocol === "https:") &&
    (hostname === "localhost" || hostname === "[::1]" || /^127\.\d+\.\d+\.\d+$/.test(hostname)) &&
    hash === "" &&
    username === "" &&
    password === ""
  );
}
