import { describe, expect, it } from 'vitest';
import { normalizeTokenLogoUrl, tokenBalance, tokenKeyOf } from '@/foundation/api/wallet/tokens';
import {
  formatAvailable,
  formatTokenAmount,
  formatUsdCompact,
  formatWalletAddress,
} from './format';
import { splitWalletAssetSections, tokenRowsOf } from './tokenRows';
import { buildTrustWalletLogoUrl } from './trustWalletLogo';

const USDT = '0xdAC17F958D2ee523a2206206994597C13D831ec7';

describe('what is read off an amount', () => {
  it.each([
    [undefined, '—', '—'],
    ['  ', '—', '—'],
    ['soon', 'soon', 'soon'],
    ['0.000', '0', '$0.00'],
    ['0.00009', '<0.0001', '$0.00'],
    ['0.5', '0.5000', '$0.50'],
    ['999.999', '1000.00', '$1000.00'],
    ['1234567.891', '1,234,567.89', '$1.23M'],
    ['2500', '2,500', '$2.50K'],
    ['3000000000', '3,000,000,000', '$3.00B'],
    ['12345678901234567890.5', '12,345,678,901,234,567,890', '$12345678901.23B'],
  ])('%s', (text, amount, dollars) => {
    expect(formatTokenAmount(text)).toBe(amount);
    expect(formatUsdCompact(text)).toBe(dollars);
  });

  it('promises no more than there is to spend', () => {
    expect(formatAvailable('1234.567999999')).toBe('1,234.567999');
    expect(formatAvailable('0.5')).toBe('0.5');
    expect(formatAvailable('0.000000001')).toBe('<0.000001');
  });

  it('shortens an address only where that makes it shorter', () => {
    expect(formatWalletAddress('0x12345678901')).toBe('0x12345678901');
    expect(formatWalletAddress(USDT)).toBe('0xdAC1...1ec7');
  });
});

describe('tokens', () => {
  it('have one key for every spelling', () => {
    const spellings = ['', 'NATIVE', `0x${'Ee'.repeat(20)}`];
    expect(
      new Set(spellings.map((tokenAddress) => tokenKeyOf({ chainId: '1', tokenAddress }))),
    ).toEqual(new Set(['1:native']));
    expect(tokenKeyOf({ chainId: '1', tokenAddress: ` ${USDT} ` })).toBe(`1:${USDT.toLowerCase()}`);
  });

  it.each([
    ['//cdn.example/a.png/type=large/w', 'https://cdn.example/a.png?type=large/w'],
    ['https://cdn.example/logo/type=small', 'https://cdn.example/logo?type=small'],
    ['javascript:alert(1)', null],
    [7, null],
  ])('a logo at %s is asked for at %s', (given, url) => {
    expect(normalizeTokenLogoUrl(given)).toBe(url);
  });

  it('find a logo in the public collection only where they have one', () => {
    expect(buildTrustWalletLogoUrl({ chainId: '97', tokenAddress: 'native' })).toMatch(
      /smartchain\/info\/logo\.png$/,
    );
    expect(buildTrustWalletLogoUrl({ chainId: '31337', tokenAddress: 'native' })).toBeNull();
    expect(buildTrustWalletLogoUrl({ chainId: '1', tokenAddress: '0x12' })).toBeNull();
  });

  it('stand under the name of their network, and apart from small change', () => {
    const tokens = [
      { chainId: 1, tokenAddress: USDT, symbol: 'USDT', decimals: '6', valueUsd: 1, balance: '1' },
      { chainId: '5', tokenAddress: '', symbol: 'ETH', balance: '0.1' },
    ].map((token) => tokenBalance.parse(token));
    const rows = tokenRowsOf({ walletAddress: '0xabc', tokens }, []);
    const { mainItems, smallItems } = splitWalletAssetSections(rows);
    expect(mainItems).toMatchObject([{ symbol: 'USDT', decimals: 6, chainLabel: 'Chain 1' }]);
    expect(smallItems).toMatchObject([{ tokenAddress: 'native', decimals: 18, valueUsd: null }]);
  });
});
