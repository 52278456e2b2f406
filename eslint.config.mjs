import query from '@tanstack/eslint-plugin-query';
import expo from 'eslint-config-expo/flat.js';
import { defineConfig } from 'eslint/config';

export default defineConfig([
  { ignores: ['node_modules', 'dist', 'android', '.expo', '.data', 'test-results'] },
  expo,
  // Above all: a key names everything that its question depends on.
  ...query.configs['flat/recommended'],
  // Looked at too, though the rules above know nothing of it.
  { files: ['**/*.mts'] },
  {
    rules: {
      eqeqeq: ['error', 'smart'],
      'no-console': ['error', { allow: ['warn', 'error', 'info'] }],
      'import/no-duplicates': 'error',
      'no-restricted-imports': [
        'error',
        { patterns: [{ regex: '^\\.\\./', message: "Write '@/…' for another folder." }] },
      ],
      // These report components that the React compiler can't memoise.
      'react-hooks/todo': 'error',
      'react-hooks/rule-suppression': 'error',
      'react-hooks/invariant': 'error',
      'import/no-unresolved': 'off',
      'import/namespace': 'off',
    },
  },
  {
    files: ['**/*.{ts,tsx}'],
    rules: {
      // Texts follow the language by themselves, and a forwarded history is what its id says.
      '@tanstack/query/exhaustive-deps': [
        'error',
        { allowlist: { variables: ['t'], types: ['HistoryMessage'] } },
      ],
      '@typescript-eslint/no-explicit-any': 'error',
      '@typescript-eslint/consistent-type-imports': 'error',
    },
  },
  {
    files: ['**/*.{ts,tsx}'],
    // The page that tells of a crash depends on nothing.
    ignores: ['foundation/theme/tokens.ts', 'app/ErrorBoundary.tsx'],
    rules: {
      'no-restricted-syntax': [
        'error',
        {
          selector: "Property[key.name='fontSize'] > Literal[value>=11][value<=22]",
          message: 'Take the size of words from `typography` in foundation/theme/tokens.ts.',
        },
      ],
    },
  },
]);
