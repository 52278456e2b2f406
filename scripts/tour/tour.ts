import type { Locator, Page } from 'playwright-core';
import { allTexts } from '@/foundation/i18n/texts/allTexts';
import type { TextKey } from '@/foundation/i18n/texts';
import type { RouteName } from '@/foundation/navigation/routes';
import type { PhoneOptions, World } from '@/tests/journeys/phones';
import { signIn } from '@/tests/journeys/steps';

/** The development build leaves these in the page. */
interface AppGlobals {
  navigationRef: {
    navigate(name: string, params?: object): void;
    reset(state: { index: number; routes: { name: string }[] }): void;
  };
  routes: Record<string, { in: readonly string[]; params?: unknown }>;
}

const TABS = { chatTab: 'ChatTab', contacts: 'ContactsTab', profile: 'ProfileTab' } as const;

/** What a screen needs at most to show what is looked for, once the app runs. */
const PATIENCE_MS = 10_000;
const STILL_MS = 450;
/** Until the app says that there is no network. */
const NOTICED_MS = 2500;
export const HIKERS = 'Saturday hikers 🥾';

/** A phone with a signed-in user, and functions that open screens in either language. */
export class Tour {
  constructor(
    readonly world: World,
    public phone: Page,
    private readonly options: PhoneOptions & Required<Pick<PhoneOptions, 'language'>>,
  ) {}

  textOf = (key: TextKey): string => allTexts[key][this.options.language === 'en' ? 0 : 1];

  /** The element with this text or label. */
  find(words: string): Locator {
    const { phone } = this;
    const named = phone.getByLabel(words, { exact: true });
    return named
      .or(phone.getByText(words, { exact: true }))
      .filter({ visible: true })
      .last();
  }

  /** Signs in as Maya. */
  async enter(): Promise<void> {
    const page = this.phone.frameLocator('iframe');
    await page.getByRole('button', { name: 'Maya', exact: true }).click();
    await this.phone.getByRole('tab').first().waitFor();
    this.phone.setDefaultTimeout(PATIENCE_MS);
  }

  /** Goes on with a new phone, since the old one may have crashed or hang. */
  async changePhone(): Promise<void> {
    await this.phone.context().close();
    this.phone = await this.world.phone('tour', this.options);
    await this.enter();
  }

  /** Returns to the list of chats from any screen. */
  async begin(): Promise<void> {
    const layer = this.phone.locator('[data-layer=open]');
    for (let left = 5; left > 0 && (await layer.count()) > 0; left -= 1) {
      await this.phone.keyboard.press('Escape');
      await this.phone.waitForTimeout(STILL_MS);
    }
    await this.phone.evaluate(() => {
      const { navigationRef } = globalThis as unknown as AppGlobals;
      navigationRef.reset({ index: 0, routes: [{ name: 'Main' }] });
    });
    await this.find('Leo Tanaka').waitFor();
  }

  async tap(...keys: TextKey[]): Promise<void> {
    for (const key of keys) {
      await this.find(this.textOf(key)).click();
      await this.phone.waitForTimeout(STILL_MS);
    }
  }

  async openChat(name: string): Promise<void> {
    await this.find(name).click();
    await this.phone.waitForTimeout(2 * STILL_MS);
  }

  open(route: RouteName, params?: object): Promise<void> {
    return this.phone.evaluate(
      ([name, tabs, given]) => {
        const { navigationRef, routes } = globalThis as unknown as AppGlobals;
        const stacks = routes[name]?.in ?? [];
        const page = { screen: name, params: given };
        const tab = Object.entries(tabs).find(([stack]) => stacks.includes(stack))?.[1];
        if (stacks.includes('root')) navigationRef.navigate(name, given);
        else if (stacks.includes('chat')) navigationRef.navigate('ChatOverlay', page);
        else navigationRef.navigate('Main', { screen: tab, params: { ...page, initial: false } });
      },
      [route, TABS, params] as const,
    );
  }

  /** A page of the group that Maya leads. */
  openGroup(route: RouteName): Promise<void> {
    return this.open(route, {
      groupID: this.world.services.context.im.groups.named(HIKERS)?.groupID,
    });
  }

  async goOffline(): Promise<void> {
    await this.phone.context().setOffline(true);
    await this.phone.waitForTimeout(NOTICED_MS);
  }

  /** Holds a received message until its menu opens. */
  async holdMessage(): Promise<void> {
    await this.openChat('Leo Tanaka');
    await this.find('Oh wow. That goes on the wall.').click({ delay: 2 * STILL_MS });
    await this.phone.waitForTimeout(STILL_MS);
  }

  private readonly friends = new Map<string, Promise<Page>>();

  /** Another user on a phone of their own, in English. */
  friend(firstName: string): Promise<Page> {
    const known = this.friends.get(firstName);
    if (known) return known;
    const come = async () => {
      const phone = await this.world.phone(firstName);
      await signIn(phone, firstName);
      return phone;
    };
    const coming = come();
    this.friends.set(firstName, coming);
    return coming;
  }

  idOf = (key: string): string =>
    this.world.services.context.accounts.byEmail(`${key}@vorna.local`)?.imUserId ?? '';

  /** Steers the services. */
  control = async (path: string, body: object): Promise<unknown> => {
    const answer = await fetch(
      `${this.world.services.context.settings.apiOrigin}/control/${path}`,
      {
        method: 'POST',
        headers: { 'Content-Type': 'application/json' },
        body: JSON.stringify(body),
      },
    );
    return answer.json();
  };

  /** Downwards; to the end without a distance. */
  async scroll(by = 9000): Promise<void> {
    await this.phone.waitForTimeout(STILL_MS);
    await this.phone.mouse.move(200, 500);
    await this.phone.mouse.wheel(0, by);
  }

  async drag(words: string, byX: number, byY = 0): Promise<void> {
    const box = await this.find(words).boundingBox();
    if (!box) throw new Error(`Nothing shows "${words}"`);
    const [x, y] = [box.x + box.width / 2, box.y + box.height / 2];
    await this.phone.mouse.move(x, y);
    await this.phone.mouse.down();
    await this.phone.mouse.move(x + byX, y + byY, { steps: 8 });
    await this.phone.mouse.up();
  }
}
