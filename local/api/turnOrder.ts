interface TurnOrder<Waiting> {
  add(path: readonly string[], one: Waiting): void;
  /** How many wait behind this name, or in all. */
  count(path?: readonly string[]): number;
  next(): Waiting | undefined;
}

/** A queue in which callers take turns by names, such as their address and then their device. */
export function createTurnOrder<Waiting>(): TurnOrder<Waiting> {
  const own: Waiting[] = [];
  const branches = new Map<string, TurnOrder<Waiting>>();
  const order: TurnOrder<Waiting> = {
    add([name, ...rest], one) {
      if (name === undefined) return void own.push(one);
      const branch = branches.get(name) ?? createTurnOrder<Waiting>();
      branches.set(name, branch);
      branch.add(rest, one);
    },
    count([name, ...rest] = []) {
      if (name !== undefined) return branches.get(name)?.count(rest) ?? 0;
      return [...branches.values()].reduce((sum, branch) => sum + branch.count(), own.length);
    },
    next() {
      const [first] = branches;
      if (!first) return own.shift();
      const [name, branch] = first;
      const one = branch.next();
      // Behind the others, whose turn it is now.
      branches.delete(name);
      if (branch.count() > 0) branches.set(name, branch);
      return one;
    },
  };
  return order;
}
