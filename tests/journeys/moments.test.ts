/*
 * Checks that posts, likes and comments survive lost answers without being doubled or forgotten,
 * and that the feed stays put while its author writes. Routes play the bad line in two ways: some
 * let the request reach the server and drop the answer, others abort it before it gets there. The
 * expected word depends on what the app can still find out. Where it can't tell, the text has to
 * be kept and a second try must be harmless.
 */
import type { Route } from 'playwright-core';
import { expect } from 'vitest';
import { button, goBack, pullDown, sees, signIn } from './steps';
import { journey } from './world';

journey('a post is seen, answered, and its author hears of it', async ({ world }) => {
  const [maya, leo] = await Promise.all([world.phone('maya'), world.phone('leo')]);
  await Promise.all([signIn(maya, 'Maya'), signIn(leo, 'Leo')]);
  await leo.getByRole('tab', { name: /^Moments/ }).click();
  await maya.getByRole('tab', { name: /^Moments/ }).click();
  await button(maya, /^Post$/).click();
  const words = maya.getByRole('textbox', { name: /happening/ });
  await words.fill('Fog over the harbour');
  // The post is out, but nobody hears so.
  const lost = /api\/social\/(posts|users)/;
  // The pattern covers the posts and the users' paths alike, so the app can't learn from a later
  // look either that the post is out.
  await maya.route(lost, async (route) => {
    await route.fetch();
    await route.abort();
  });
  await button(maya, 'Publish').click();
  await sees(maya, 'Publish failed');
  await maya.unroute(lost);
  // The app ends before anybody has tried again, and once more while the draft is looked at.
  for (let start = 0; start < 2; start += 1) {
    await maya.reload();
    await maya.getByRole('tab', { name: /^Moments/ }).click();
    await button(maya, /^Post$/).click();
    // The draft has to outlive both reloads, the second of them made while it was open in the
    // editor.
    expect(await words.inputValue()).toBe('Fog over the harbour');
  }
  await button(maya, 'Publish').click();
  await sees(maya, 'Published');
  await maya.reload();
  await maya.getByRole('tab', { name: /^Moments/ }).click();
  await sees(maya, 'Fog over the harbour');
  // The post reached the server at the first try and was published again from the draft. Exactly
  // one copy shows that the second try didn't make another.
  expect(await maya.getByText('Fog over the harbour').filter({ visible: true }).count()).toBe(1);

  await pullDown(leo);
  await sees(leo, 'Fog over the harbour');
  const unheard = async (route: Route) => {
    await route.fetch();
    await route.abort();
  };
  const heart = button(leo, /^Like,/);
  const isLiked = () => heart.getAttribute('aria-pressed');
  // The handler serves two requests and is then gone. That covers the next two taps on the heart,
  // and the third one gets its answer.
  await leo.route('**/like', unheard, { times: 2 });
  await heart.click();
  await expect.poll(isLiked).toBe('true');
  // Where nobody can tell what became of a tap, the next one doesn't undo it.
  await leo.route(/\/posts\/[^/]+$/, (route) => route.abort());
  // The pattern set above ends right after the post's ID, so it stops a look at the post itself
  // but not the path that ends in /like. The app can't check the state and has to say so.
  await heart.click();
  await sees(leo, /may have worked/);
  await button(leo, 'OK').click();
  await leo.unroute(/\/posts\/[^/]+$/);
  await heart.click();
  await expect.poll(isLiked).toBe('false');
  await leo.getByText('Fog over the harbour').filter({ visible: true }).first().click();
  const answer = leo.getByRole('textbox').filter({ visible: true }).last();
  await answer.fill('I can hear the horns');
  await leo.route('**/comments', unheard, { times: 1 });
  await answer.press('Enter');
  await sees(leo, /may have worked/);
  await button(leo, 'Got it').click();
  // The same words are sent again without being typed anew. The field empties this time, and the
  // count of 1 shows that the lost first try and this one became a single comment.
  await answer.press('Enter');
  await expect.poll(() => answer.inputValue()).toBe('');
  const said = leo.getByText('I can hear the horns').filter({ visible: true });
  expect(await said.count()).toBe(1);

  await button(maya, /^Notifications/).click();
  await sees(maya, /I can hear the horns/);
  await goBack(maya);
});

journey('a post that is written further down moves nothing for its author', async ({ world }) => {
  const maya = await world.phone('maya');
  await signIn(maya, 'Maya');
  await maya.getByRole('tab', { name: /^Moments/ }).click();
  const read = maya.getByText('Two cities, two windows.').filter({ visible: true });
  await read.waitFor();
  await maya.mouse.move(200, 400);
  await maya.mouse.wheel(0, 900);
  await maya.waitForTimeout(500);
  // Gives the post's distance from the top in whole pixels, or -1 when it isn't drawn. The check
  // for more than 0 rules that out, as two equal values of -1 would otherwise pass for a post that
  // hasn't moved.
  const place = async () => Math.round((await read.boundingBox())?.y ?? -1);
  const before = await place();
  expect(before).toBeGreaterThan(0);
  await button(maya, /^Post$/).click();
  await maya.getByRole('textbox', { name: /happening/ }).fill('From further down');
  await button(maya, 'Publish').click();
  await sees(maya, 'Post published');
  // Time for the list to move, if it did.
  await maya.waitForTimeout(500);
  expect(await place()).toBe(before);
});

journey('what can’t be sent keeps its words, wherever its writer goes', async ({ world }) => {
  const maya = await world.phone('maya');
  await signIn(maya, 'Maya');
  await maya.getByRole('tab', { name: /^Moments/ }).click();
  // `isLost` is what a held request waits for, and `lose` lets it go. `hold` replaces both, so it
  // has to be called before the sending tap, because the route reads `isLost` when the request
  // comes in.
  let lose = () => {};
  let isLost = Promise.resolve();
  /** What is sent from now on is on its way until it is lost. */
  const hold = () => void (isLost = new Promise((resolve) => (lose = resolve)));
  // Matches a path ending in /posts and one like /posts/7/comments, but not /posts/7, so single
  // posts still load.
  const sent = /\/posts(\/[^/]+\/comments)?$/;
  await maya.route(sent, async (route) => {
    // Reading goes on as usual, and only what is sent by POST is held and then aborted.
    if (route.request().method() !== 'POST') return route.fallback();
    await isLost;
    await route.abort();
  });

  await button(maya, /^Comment,/).click();
  const inFeed = maya.getByRole('textbox', { name: 'Write a comment…' });
  await inFeed.fill('From the feed');
  hold();
  await button(maya, 'Send').click();
  // The field is closed while the comment is still on its way. The failure therefore comes when
  // its writer has left, and the words must be there when the field opens again.
  await maya.keyboard.press('Escape');
  await inFeed.waitFor({ state: 'detached' });
  lose();
  await sees(maya, /may have worked/);
  await button(maya, /^Comment,/).click();
  expect(await inFeed.inputValue()).toBe('From the feed');
  await button(maya, 'Close').click();

  const post = maya.getByText('Two cities, two windows.').filter({ visible: true });
  await post.click();
  const below = maya.getByRole('textbox', { name: 'Write a reply...' }).filter({ visible: true });
  await below.fill('From its page');
  hold();
  await below.press('Enter');
  await goBack(maya);
  lose();
  await button(maya, 'Got it').click();
  await post.click();
  // The page is opened anew, so the poll gives it time to put the words back into the field.
  await expect.poll(() => below.inputValue()).toBe('From its page');
  await goBack(maya);

  const words = maya.getByRole('textbox', { name: /happening/ });
  await button(maya, /^Post$/).click();
  await words.fill('First of two');
  hold();
  await button(maya, 'Publish').click();
  // A second post is begun while the first is still held. When the first one fails, neither text
  // may replace the other, and in the end both have to stand in the feed.
  await button(maya, /^Post$/).click();
  await words.fill('Second of two');
  lose();
  await sees(maya, 'Publish failed');
  await button(maya, 'Close').click();
  // The route goes before anything is published again, so from here on the tries reach the server.
  await maya.unroute(sent);
  await button(maya, 'Publish').click();
  await button(maya, 'Retry').click();
  await sees(maya, 'Post published');
  await button(maya, 'Publish').click();
  await sees(maya, 'Second of two');
  await sees(maya, 'First of two');
});

journey('whoever chooses more pictures than a post takes is told so', async ({ world }) => {
  const maya = await world.phone('maya');
  await signIn(maya, 'Maya');
  await maya.getByRole('tab', { name: /^Moments/ }).click();
  await button(maya, /^Post$/).click();
  const chooser = maya.waitForEvent('filechooser');
  await button(maya, 'Album').click();
  // Ten copies of one file are one more than a post takes. Nine have to remain after the notice,
  // so the surplus is dropped without losing the rest, and equal pictures aren't merged.
  await (await chooser).setFiles(Array<string>(10).fill('assets/brand/vorna-mark-color.png'));
  await sees(maya, 'You can upload up to 9 images');
  await button(maya, 'OK').click();
  await expect.poll(() => maya.getByRole('button', { name: 'Remove photo' }).count()).toBe(9);
});
