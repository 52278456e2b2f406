import { describe, expect, it } from 'vitest';
import { alertCardWidth, alertForm, placeAlertButtons } from './alertLayout';
import {
  completeThemedAlert,
  dismissThemedAlert,
  enqueueThemedAlert,
  type ThemedAlertButton,
  type ThemedAlertRequest,
} from './alertQueue';

function alert(title: string, more: ThemedAlertRequest = {}) {
  return completeThemedAlert({ title, ...more }, 'OK');
}

function titles(state: ReturnType<typeof enqueueThemedAlert>) {
  return [state.current, ...state.queue].map((shown) => shown?.title);
}

describe('a new alert', () => {
  const [a, b] = [alert('A'), alert('B')];
  it.each([
    { case: 'shows at once', current: null, queue: [], next: a, shows: ['A'] },
    { case: 'waits behind the one on screen', current: a, queue: [], next: b, shows: ['A', 'B'] },
    { case: 'is dropped when shown', current: a, queue: [b], next: alert('A'), shows: ['A', 'B'] },
    { case: 'is dropped when waiting', current: a, queue: [b], next: b, shows: ['A', 'B'] },
    {
      case: 'takes the place of the one on screen',
      current: a,
      queue: [b],
      next: alert('C', { replaceCurrent: true }),
      shows: ['C', 'B'],
    },
    {
      case: 'corrects a waiting one where it stands',
      current: a,
      queue: [b],
      next: alert('B2', { replaces: { title: 'B' } }),
      shows: ['A', 'B2'],
    },
    {
      case: 'corrects nothing once the other has gone',
      current: a,
      queue: [],
      next: alert('B2', { replaces: b }),
      shows: ['A'],
    },
  ])('$case', ({ current, queue, next, shows }) => {
    expect(titles(enqueueThemedAlert(current, queue, next))).toEqual(shows);
  });

  it('after a closed one skips only a leading run of its likes', () => {
    const next = dismissThemedAlert(alert('A'), [alert('A'), alert('A'), alert('B'), alert('A')]);
    expect(titles(next)).toEqual(['B', 'A']);
    expect(dismissThemedAlert(alert('A'), [alert('A')]).current).toBeNull();
  });
});

function button(text: string, style?: ThemedAlertButton['style']): ThemedAlertButton {
  return { text, style };
}

describe('buttons', () => {
  it.each([
    { buttons: [button('OK')], drawn: ['OK primary'] },
    {
      buttons: [button('OK', 'default'), button('Cancel', 'cancel')],
      drawn: ['Cancel neutral', 'OK primary'],
    },
    {
      buttons: [button('Delete', 'destructive'), button('Keep')],
      drawn: ['Delete destructive', 'Keep primary'],
    },
    {
      buttons: [button('A'), button('B'), button('C')],
      drawn: ['A primary', 'B secondary', 'C secondary'],
    },
    {
      buttons: [button('A'), button('B', 'default'), button('C', 'cancel')],
      drawn: ['A secondary', 'B primary', 'C ghost'],
    },
    {
      buttons: [button('A', 'destructive'), button('B', 'cancel'), button('C')],
      drawn: ['A destructive', 'B ghost', 'C primary'],
    },
  ])('are drawn as $drawn', ({ buttons, drawn }) => {
    const placed = placeAlertButtons(buttons);
    expect(placed.map((one) => `${one.button.text} ${one.look}`)).toEqual(drawn);
  });
});

it.each<[ThemedAlertRequest, string]>([
  [{ message: 'Hi', layout: 'stacked' }, 'stacked'],
  [{ message: 'Hi', layout: 'stacked', title: 'T' }, 'standard'],
  [{ message: ' ', layout: 'inline' }, 'standard'],
  [{ message: 'Hi', layout: 'inline', buttons: [button('A'), button('B')] }, 'standard'],
])('an alert with %j takes the %s form', (request, form) =>
  expect(alertForm(completeThemedAlert(request, 'OK'))).toBe(form),
);

it.each([
  [320, 280],
  [360, 320],
  [1000, 360],
])('in a window %i wide the card is %i wide', (width, card) =>
  expect(alertCardWidth(width)).toBe(card),
);
