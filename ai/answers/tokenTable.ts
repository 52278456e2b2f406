type Row = readonly string[];

export interface TokenRow {
  title: string;
  about: string;
  value: string;
}

const WORDS = {
  token: ['代币', 'token', '资产', 'asset', '币种'],
  chain: ['链', 'chain', '网络', 'network'],
  amount: ['数量', 'amount', '余额', 'balance', 'qty'],
  price: ['单价', 'price', '价格'],
  value: ['价值', 'value', 'usd', '估'],
};

/** The rows of a table of tokens; undefined for other tables. */
export function parseTokenTable(headers: Row, rows: readonly Row[]): TokenRow[] | undefined {
  const names = headers.map((header) => header.toLowerCase());
  const has = (name: string, column: keyof typeof WORDS) =>
    WORDS[column].some((word) => name.includes(word));
  const find = (column: keyof typeof WORDS) => names.findIndex((name) => has(name, column));
  const [token, chain, amount, price] = [
    find('token'),
    find('chain'),
    find('amount'),
    find('price'),
  ];
  // "Price (USD)" is the price of one token, not the value of the holding.
  const value = names.findIndex((name) => has(name, 'value') && !has(name, 'price'));
  if (token < 0 || (amount < 0 && value < 0)) return undefined;
  return rows.map((row) => {
    const cell = (at: number) => row[at] ?? '';
    const name = cell(token) || cell(0) || '—';
    return {
      title: [name, cell(chain)].filter(Boolean).join(' · '),
      about: [cell(amount), cell(price)].filter(Boolean).join(' · '),
      value: cell(value),
    };
  });
}
