/*
 * Finds out what the Kotlin sources of the installed Expo packages and of the local `modules`
 * folder define, by matching patterns instead of compiling. `readExpoModules` gathers the `.kt`
 * files that hold a module definition and passes each text to `readModule`. That walks the
 * definition once and counts braces, to know whether a name belongs to the module itself or to a
 * class or view within it. Folder names are relative, so the process has to run in the project's
 * root.
 */
import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';

/** The members that a module, class or view of an Expo package has on Android. */
export interface NativeParts {
  functions: string[];
  properties: string[];
  events: string[];
  props: string[];
}
export interface ExpoModule extends NativeParts {
  name: string;
  classes: Record<string, NativeParts>;
  views: Record<string, NativeParts>;
}

const parts = (): NativeParts => ({ functions: [], properties: [], events: [], props: [] });

const COMMENTS = /("(?:[^"\\\n]|\\.)*")|\/\*[\s\S]*?\*\/|\/\/.*$/gm;
const DEFINITION =
  /\b(Name|Events|Class|View|Prop|Property|Constants?|(?:Static)?(?:Async)?Function)\s*(?:<[^>(]*>)?\s*\(([^)]*)\)|[{}]/g;

/** Reads the definition that each module gives of itself in Kotlin. */
function readModule(source: string): ExpoModule {
  const code = source.replace(COMMENTS, (_all, text: string = '') => text);
  const constants = new Map(
    Array.from(code.matchAll(/\bval (\w+)(?:: String)? = "([^"]+)"/g), ([, name, text]) => [
      name,
      text,
    ]),
  );
  // Takes quoted texts, or a bare identifier that fills the whole argument, which is looked up
  // among the file's string constants.
  const words = (given: string) =>
    Array.from(
      given.matchAll(/"([^"]+)"|^\s*(\w+)\s*$/g),
      ([, text, name]) => text ?? constants.get(name) ?? '',
    );

  const module: ExpoModule = { ...parts(), name: '', classes: {}, views: {} };
  let depth = 0;
  /** A class or view within the module, and the depth at which it ends. */
  let inner: { of: NativeParts; endsAt: number } | undefined;
  const body = code.slice(code.search(/ModuleDefinition\s*\{/));
  for (const [word, kind, given = ''] of body.matchAll(DEFINITION)) {
    if (word === '{') depth += 1;
    if (word === '}') depth -= 1;
    if (word === '}' && depth === 0) break;
    // A class found at depth 1 has `endsAt` 1: its own brace raises the depth to 2, and the brace
    // that returns it to 1 ends the class.
    if (word === '}' && inner && depth <= inner.endsAt) inner = undefined;
    if (!kind) continue;
    const owner = inner?.of ?? module;
    // `View(Photo::class)` has no quoted name, so the class name, Photo, serves.
    const [name = /(\w+)::class/.exec(given)?.[1] ?? ''] = words(given);
    if (kind === 'Name') module.name ||= name;
    else if (kind === 'Events') owner.events.push(...words(given));
    else if (kind === 'Prop') owner.props.push(name);
    else if (kind === 'Class' || kind === 'View') {
      inner = { of: parts(), endsAt: depth };
      module[kind === 'Class' ? 'classes' : 'views'][name] = inner.of;
    } else if (kind.endsWith('Function')) owner.functions.push(name);
    else owner.properties.push(name);
  }
  return module;
}

export function readExpoModules(): ExpoModule[] {
  const folders = readdirSync('node_modules')
    .filter((name) => /^expo(-|$)/.test(name))
    .map((name) => join('node_modules', name))
    .concat(readdirSync('modules').map((name) => join('modules', name)))
    .map((name) => join(name, 'android/src/main/java'));
  return folders
    .filter((folder) => existsSync(folder))
    .flatMap((folder) =>
      readdirSync(folder, { recursive: true, encoding: 'utf8' })
        .filter((path) => path.endsWith('.kt'))
        .map((path) => readFileSync(join(folder, path), 'utf8')),
    )
    .filter((source) => /ModuleDefinition\s*\{/.test(source))
    .map(readModule);
}
