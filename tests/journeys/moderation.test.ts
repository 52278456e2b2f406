/*
 * Follows a report from the complaint through the mute and the appeal to the first message after
 * it. Maya and Leo act in the app, while `decide` takes the moderators' part over the server's
 * control address. The order matters: the penalty needs the report's ID, and the approval needs
 * the ID of the appeal that Leo has sent.
 */
import { expect } from 'vitest';
import { button, goBack, openChat, rowOf, sees, signIn, write } from './steps';
import { journey } from './world';

journey(
  'whoever is reported and muted learns why, appeals, and may write again',
  async ({ world }) => {
    const decide = async (path: string, body: object) => {
      const answer = await fetch(`${world.apiAddress}/control/${path}`, {
        method: 'POST',
        headers: { 'Content-Type': 'application/json' },
        body: JSON.stringify(body),
      });
      // The status is checked here, so a refused decision fails at once and not later as a missing
      // text.
      expect(answer.status).toBe(200);
      return (await answer.json()) as unknown;
    };
    const [maya, leo] = await Promise.all([world.phone('maya'), world.phone('leo')]);
    await Promise.all([signIn(maya, 'Maya'), signIn(leo, 'Leo')]);
    await openChat(maya, 'Leo Tanaka');
    await button(maya, 'Contact settings').click();
    await rowOf(maya, 'Report').click();
    await maya.getByText('Harassment / Bullying').click();
    await button(maya, 'Submit Report').click();
    await sees(maya, /24 hours/);
    await maya.getByRole('alert').getByRole('button').first().click();

    // An empty body asks for the list of reports, and the first one gives the ID for the penalty.
    const [report] = (await decide('reports', {})) as { id: number }[];
    await decide(`reports/${report?.id}`, { penalty: 'mute_3d' });
    await openChat(leo, 'Vorna');
    await sees(leo, /Muted for 3 days/);
    await button(leo, 'Get help').click();
    const question = leo.getByRole('textbox', { name: 'Describe your problem…' });
    await question.fill('Why was my post removed?');
    await question.press('Enter');
    await sees(leo, /once for each penalty and within 7 days/);
    // A question that has nothing to do with the app gets the support address. This differs from
    // the failure below, where the help itself answers 503.
    await question.fill('What is the capital of France?');
    await question.press('Enter');
    await sees(leo, /write to support@/);
    // A help that can't be reached isn't one without an answer.
    await decide('answers', { path: '/api/support/answer', status: 503 });
    await question.fill('Why was I banned?');
    await question.press('Enter');
    await sees(leo, /didn't work/);
    await goBack(leo);
    await button(leo, 'Appeal').click();
    await leo
      .getByRole('textbox')
      .filter({ visible: true })
      .first()
      .fill('That was a line from our play.');
    await button(leo, 'Submit appeal').click();
    await sees(leo, /Appeal #/);
    const [appeal] = (await decide('appeals', {})) as { id: number }[];
    await decide(`appeals/${appeal?.id}`, { decision: 'approved' });
    await leo.reload();
    await openChat(leo, 'Maya Lindqvist');
    // Maya's receiving the message is the proof that the mute has ended, as Leo's own screen might
    // show a message that never left.
    await write(leo, 'We open on Friday');
    await sees(maya, 'We open on Friday');
  },
);
