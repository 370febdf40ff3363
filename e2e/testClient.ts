import { createHash } from "node:crypto";

// The key that a local server and the app built for it share.
const apiToken = process.env.EXPO_PUBLIC_API_TOKEN ?? "00000000-0000-4000-8000-000000000001";

interface Session {
  token: string;
  refreshToken: string;
  tokenExpiryDate: string;
  roles: string[];
}

/** Sends requests to the backend without the app. */
export class TestClient {
  private token = "";

  constructor(private readonly origin: string) {}

  private async ask(method: string, address: string, body?: object): Promise<Response> {
    const signed = apiToken + address.replace(/\?.*/, "").toLowerCase();
    const answer = await fetch(this.origin + address, {
      method,
      headers: {
        "Api-Version": "3.0",
        "App-Version": "1.0.0",
        "Device-Key": "",
        ukey: createHash("sha256").update(signed).digest("hex"),
        ...(this.token && { Authorization: `Bearer ${this.token}` }),
        ...(body && { "Content-Type": "application/json" }),
      },
      body: body && JSON.stringify(body),
    });
    if (!answer.ok)
      throw new Error(`${method} ${address}: ${answer.status} ${await answer.text()}`);
    return answer;
  }

  /** Signs in and returns what the app stores of that. Further requests carry the token. */
  async openSession(username: string, password = "test1234"): Promise<Session> {
    const answer = await this.ask("POST", "/api/Account/Login", { username, password });
    const session = (await answer.json()) as Session;
    this.token = session.token;
    return session;
  }

  signIn = async (username: string) => (await this.openSession(username)).token;

  async organizationIds(): Promise<number[]> {
    const query = "includePersonalOrganizations=false&includeOrganizationPermissions=true";
    const answer = await this.ask("GET", `/api/user/organizations?${query}`);
    return ((await answer.json()) as { id: number }[]).map(({ id }) => id);
  }

  /** The address of a phrase's recording. */
  async phraseSound(id: number, culture: string): Promise<string> {
    const answer = await this.ask(
      "GET",
      `/api/label/${id}/${culture}/sound?preferredVariant=Neutral`,
    );
    return answer.text();
  }
}
