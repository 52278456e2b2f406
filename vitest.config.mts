import { defineConfig } from 'vitest/config';

const root = new URL('./', import.meta.url).pathname;
const browserForms = ['.web.tsx', '.web.ts', '.tsx', '.ts', '.web.js', '.mjs', '.js', '.json'];

export default defineConfig({
  resolve: {
    alias: [
      { find: /^@\//, replacement: root },
      { find: /^react-native$/, replacement: 'react-native-web' },
      // The package's entry wants the development server; its modules need only the core.
      { find: /^expo$/, replacement: 'expo-modules-core' },
      { find: /^@expo\/vector-icons.*/, replacement: `${root}tests/stubs/icons.tsx` },
    ],
    extensions: browserForms,
    mainFields: ['browser', 'module', 'main'],
  },
  define: { __DEV__: 'true', 'process.env.EXPO_OS': '"web"' },
  oxc: { jsx: { runtime: 'automatic' } },
  test: {
    silent: 'passed-only',
    projects: [
      {
        extends: true,
        test: {
          name: 'app',
          environment: 'happy-dom',
          setupFiles: ['tests/setup.ts'],
          include: ['**/*.test.{ts,tsx}'],
          exclude: ['{local,tests,node_modules,dist,android}/**'],
          server: { deps: { inline: [/react-native/, /expo/, /@react-navigation/, /@legendapp/] } },
        },
      },
      {
        extends: true,
        test: {
          name: 'services',
          environment: 'node',
          include: ['local/**/*.test.ts'],
          testTimeout: 30_000,
          hookTimeout: 30_000,
        },
      },
      {
        extends: true,
        test: {
          name: 'contract',
          environment: 'node',
          include: ['tests/contract/**/*.test.ts'],
          testTimeout: 30_000,
          hookTimeout: 30_000,
        },
      },
      {
        extends: true,
        test: {
          name: 'android',
          environment: 'node',
          include: ['tests/phone/**/*.test.ts'],
          testTimeout: 120_000,
        },
      },
      {
        extends: true,
        test: {
          name: 'journeys',
          environment: 'node',
          include: ['tests/journeys/**/*.test.ts'],
          testTimeout: 180_000,
          maxWorkers: 4,
          // A busy machine may miss a moment that a person would wait for.
          retry: process.env.CI ? 1 : 0,
        },
      },
    ],
  },
});
