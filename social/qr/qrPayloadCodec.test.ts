import { describe, expect, it } from 'vitest';
import {
  buildImUserProfileQrPayload,
  buildVornaGroupQrPayload,
  isOwnProfileQrPayload,
  parseEvmAddressFromScan,
  parseGroupIDFromScan,
  parseUserIDFromScan,
} from './qrPayloadCodec';
import { isRelevantScan, parseScannedText } from './scanResult';

const A = `0x${'aB12'.repeat(10)}`;
const B = `0x${'34cd'.repeat(10)}`;

describe('scanned texts', () => {
  it.each(['u_1001', '@TGS#AB 12', 'a+b/%', '张三'])(
    'reads back what its own code says: %s',
    (id) => {
      expect(parseUserIDFromScan(buildImUserProfileQrPayload(id))).toBe(id);
      expect(parseGroupIDFromScan(buildVornaGroupQrPayload(id))).toBe(id);
    },
  );

  it.each([
    [' u_1001 ', 'u_1001', null],
    ['VORNA://profile?vornaId=Alice_01', 'Alice_01', null],
    ['vorna://', null, null],
    ['@tgs#AB12', '@tgs#AB12', '@tgs#AB12'],
    ['https://x.org/join/group/g-42', 'g-42', 'g-42'],
    ['https://x.org/join/group/g-42?groupId=g-7', 'g-42', 'g-7'],
    ['https://x.org/u/leo', 'leo', null],
  ])('%s names the user %s and the group %s', (text, user, group) => {
    expect([parseUserIDFromScan(text), parseGroupIDFromScan(text)]).toEqual([user, group]);
  });

  it.each([
    [A, A],
    [`ethereum:${A}@1?value=1`, A],
    [`pay to ${A}, please`, A],
    [`ethereum:${A}@1/transfer?address=${B}&uint256=5`, B],
    [`https://wallet.org/send/${A}@1/transfer?address=${B}`, B],
    [`https://wallet.org/send?asset=c60_t${B}&address=${A}`, null],
    [`ethereum:${A}@1/transfer?uint256=5`, null],
    [`ethereum:${A}@1/approve?address=${B}`, null],
    [`0x${'ab'.repeat(32)}`, null],
    [`https://explorer.org/tx/0x${'ab'.repeat(32)}`, null],
    [A.replace('0x', '0X'), null],
    ['hello', null],
  ])('pays nobody but whom %s names', (text, address) => {
    expect(parseEvmAddressFromScan(text)).toBe(address);
  });

  it('knows its own owner', () => {
    const viewer = { imUserId: 'u1', vornaId: 'alice_01' };
    const own = ['vorna://profile?userID=u1', 'VORNA://profile?vornaId=Alice_01', 'u1'];
    expect(own.every((text) => isOwnProfileQrPayload(text, viewer))).toBe(true);
    expect(isOwnProfileQrPayload('u2', viewer) || isOwnProfileQrPayload('', {})).toBe(false);
  });
});

it.each([[A], [`ethereum:${A}@1`], [` ${B} `]])(
  'a wallet’s code is named as one, not looked for as a person: %s',
  (code) => {
    const scan = parseScannedText(code, {}, false);
    expect(scan).toEqual({ kind: 'nothing', why: 'scanQR.isWalletAddress' });
    // The camera stops for it, as for a picture, and passes over what is nobody's.
    expect([isRelevantScan(scan), isRelevantScan(parseScannedText('', {}, false))]).toEqual([
      true,
      false,
    ]);
    expect(parseScannedText(code, {}, true)).toMatchObject({ kind: 'address' });
  },
);
