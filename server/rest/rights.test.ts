/*
 * Checks who may call which endpoint, by sending the same request as different users and comparing
 * the statuses. A large table covers the single requests, and the tests after it follow
 * invitations from creation to acceptance and look at how members and invitations are listed. All
 * of them share one server, whose records are reset before each test and each row of the table.
 */
import { afterAll, beforeAll, beforeEach, expect, test } from "vitest";
import { type TestServer, startTestServer } from "../testClient";

let server: TestServer;
beforeAll(async () => {
  server = await startTestServer();
});
// Several rows delete or create records, so without the reset a row's result would depend on the
// rows before it.
beforeEach(() => server.reset());
afterAll(() => server.close());

/**
 * Sent for users' own lists and for clinics' lists alike. List 43 shows the order of the checks:
 * through clinic 22, which anna may not edit, she gets 403, and through her own clinic 21 she gets
 * 404.
 */
const list = { name: "New", labels: [101] };
const invite = { clinicId: 21, email: "new@clinic.example", clinicUserRole: "AppUser" };
/**
 * The same invitation for another clinic. Anna may invite to 21 but gets 403 for 24, while max may
 * invite to 24, so the right is tied to the clinic and not to the user alone.
 */
const invited24 = { ...invite, clinicId: 24 };
/**
 * Used where the answer depends on the organization as well: anna gets 403 without the header, 200
 * with organization 1, and 403 with 3 or 4. Lea and gil get 200 without naming one.
 */
const spoken = { text: "Hello", sourceLanguage: "en", targetLanguage: "es" };
const phraseText = { text: "Hello", cmsSourceCultureCode: "en-US", cmsTargetCultureCode: "es-ES" };

// The status for each user. "-" is signed out, and a number after the name is the organization in the header.
test.each<[request: string, body: unknown, statuses: Record<string, number>]>([
  ["GET /api/User/info", undefined, { "-": 401, anna: 200 }],
  ["GET /api/user/organizations", undefined, { "-": 401, anna: 200 }],
  [
    "POST /api/organization/1/complete-organization",
    { name: "North" },
    { "-": 401, anna: 403, max: 403, cleo: 204 },
  ],
  ["POST /api/organization/77/complete-organization", { name: "North" }, { cleo: 404 }],
  ["GET /api/organization/1/interpreter-service", undefined, { "-": 401, max: 403, bo: 200 }],
  ["GET /api/organization/1/custom-interpreter-service-type", undefined, { max: 403, bo: 200 }],
  [
    "GET /api/organization/1/users",
    undefined,
    { "-": 401, bo: 403, ward: 403, max: 403, anna: 200, cleo: 200 },
  ],
  ["GET /api/organization/5/users", undefined, { lea: 403 }],
  ["POST /api/invite", invite, { "-": 401, bo: 403, anna: 204 }],
  ["POST /api/invite", invited24, { anna: 403, uma: 403, max: 204 }],
  ["DELETE /api/invite/i1", undefined, { max: 403, anna: 204 }],
  ["POST /api/invite/i2/resend", { callbackUri: "http://localhost/" }, { bo: 403, anna: 204 }],
  ["DELETE /api/clinic/21/user/u2", undefined, { bo: 403, max: 403, anna: 204 }],
  ["DELETE /api/clinic/21/user/u3", undefined, { anna: 403 }],
  ["DELETE /api/clinic/24/user/u2", undefined, { max: 404 }],
  ["PUT /api/Playlist/31", list, { "-": 401, bo: 404, anna: 200 }],
  ["DELETE /api/Playlist/41", undefined, { anna: 404 }],
  ["GET /api/Playlist/clinic/21", undefined, { "-": 401, max: 403, ward: 200, bo: 200 }],
  ["POST /api/clinic/21/playlist", list, { bo: 403, ward: 403, max: 403, anna: 200 }],
  ["PUT /api/clinic/22/playlist/43/content", list, { anna: 403 }],
  ["PUT /api/clinic/21/playlist/43/content", list, { anna: 404 }],
  ["POST /api/clinic/21/playlist/order", { playlistIds: [42] }, { bo: 403, anna: 204 }],
  ["DELETE /api/user/library/51", undefined, { bo: 404, anna: 204 }],
  [
    "POST /api/live-translation/translate",
    spoken,
    {
      "-": 401,
      anna: 403,
      "anna 1": 200,
      "anna 3": 403,
      "anna 4": 403,
      tom: 403,
      "tom 5": 403,
      lea: 200,
      gil: 200,
    },
  ],
  [
    "POST /api/live-translation/get-exact-matching-phrases",
    phraseText,
    { "-": 401, anna: 403, "anna 1": 200 },
  ],
  [
    "POST /api/live-translation/text-to-speech",
    { text: "Hola", cultureCode: "es-ES" },
    { anna: 403, "anna 2": 200 },
  ],
  ["POST /api/account/accept-invites", undefined, { "-": 401, ike: 403, ivy: 204 }],
  ["DELETE /api/account", "123456", { "-": 401, uma: 403, ward: 403, walter: 403, anna: 400 }],
])("%s %j", async (request, body, statuses) => {
  // The statuses are collected and compared at once, so a failure shows the whole row instead of
  // its first wrong user.
  const found: Record<string, number> = {};
  // The users take turns on the same records, without a reset in between. In rows that change
  // something, the refused users therefore come before the one who succeeds.
  for (const who of Object.keys(statuses)) {
    // "anna 1" becomes the name anna and organization "1". For plain "anna" the organization is
    // undefined, and no header is sent.
    const [name = "-", organization] = who.split(" ");
    const answer = await server.send(request, {
      as: name === "-" ? undefined : name,
      body,
      headers: organization ? { "Organization-Id": organization } : {},
    });
    found[who] = answer.status;
  }
  expect(found).toEqual(statuses);
});

test("an invitation can't be made twice, nor for a member", async () => {
  const statuses = [];
  for (const email of [
    "zoe@clinic.example",
    "BO@clinic.example",
    "new@clinic.example",
    "new@clinic.example",
    "nonsense",
  ]) {
    statuses.push(
      (await server.send("POST /api/invite", { as: "anna", body: { ...invite, email } })).status,
    );
  }
  expect(statuses).toEqual([409, 409, 204, 409, 400]);
});

test("accepting an invitation adds the clinic and its organization", async () => {
  // Reads the three places where an accepted invitation shows: the flag on the user, the clinics,
  // and the organizations without the personal one.
  const places = async () => {
    const [info, clinics, organizations] = await Promise.all(
      [
        "GET /api/User/info",
        "GET /api/User/clinics",
        "GET /api/user/organizations?includePersonalOrganizations=false",
      ].map((request) => server.send(request, { as: "ivy" })),
    );
    return [
      (info?.json as { hasPendingInvite: boolean } | undefined)?.hasPendingInvite,
      clinics?.json,
      organizations?.json,
    ];
  };
  expect(await places()).toEqual([true, [], []]);
  await server.send("POST /api/account/accept-invites", { as: "ivy" });
  // Accepting for clinic 24 also brings organization 4, with a role that marks the connection as
  // coming through the clinic.
  expect(await places()).toEqual([
    false,
    [expect.objectContaining({ id: 24, role: "AppUser" })],
    [expect.objectContaining({ id: 4, role: "ConnectedThroughClinic" })],
  ]);
});

test("the list of users distinguishes members, administrators and invitations", async () => {
  const { json } = await server.send("GET /api/organization/1/users", { as: "anna" });
  const users = (
    json as {
      users: { id?: string; email: string; isInvite?: boolean; organizationConnection?: unknown }[];
    }
  ).users;
  // Invitations have no user id yet and are marked by isInvite. Only cleo, the owner, has an
  // organizationConnection here.
  expect(
    users.map((user) => [user.id, user.email, user.isInvite, user.organizationConnection]),
  ).toEqual([
    ["u1", "anna@clinic.example", false, undefined],
    ["u2", "bo@clinic.example", false, undefined],
    ["u3", "cleo@clinic.example", false, { organizationId: 1, role: "Owner" }],
    [undefined, "zoe@clinic.example", true, undefined],
    [undefined, "ann@clinic.example", true, undefined],
  ]);
});
