import js from '@eslint/js'
import vue from 'eslint-plugin-vue'
import ts from 'typescript-eslint'
import { parser } from './scripts/typedFiles.mjs'

/*
 * Imports point one way: `app` may import everything, `core` none of the others, and every other
 * folder only `core` and itself. What two folders need moves up into `core`.
 */
const folders = [
  'app',
  'consoles',
  'ticketing',
  'terminals',
  'devices',
  'reporting',
  'platform',
  'commerce',
  'visitor',
  'visitor-admin',
  'intelligence',
]

/** Visitors come over mobile networks, so the consoles' controls, heavy as they are, stay with the consoles. */
const withoutKit = {
  regex: '^(@?element-plus|@/core/(ui|orders|shifts|accounts)/)',
  message:
    'It brings the control kit. Take the pieces of @/visitor/ui, or fetch it by import() when it opens.',
}

const oneWay = (folder) => ({
  files: [`src/${folder}/**/*.{ts,vue}`],
  ignores: ['**/*.test.ts'],
  rules: {
    'no-restricted-imports': [
      'error',
      {
        patterns: [
          {
            group: folders
              .filter((other) => other !== folder)
              .flatMap((other) => [`@/${other}/*`, `@/${other}`]),
            message: `"${folder}" may import only "core" and itself. Move what is shared into src/core.`,
          },
          {
            regex: '^#(demo|testing)',
            message: 'The demo service and the test tools are no part of the client.',
          },
          ...(folder === 'visitor' ? [withoutKit] : []),
        ],
      },
    ],
  },
})

export default ts.config(
  { ignores: ['dist', 'public/vendor', 'test-results', 'playwright-report'] },
  js.configs.recommended,
  ts.configs.recommended,
  vue.configs['flat/essential'],
  {
    files: ['**/*.vue'],
    languageOptions: { parserOptions: { parser } },
  },
  { files: ['**/*.ts'], languageOptions: { parser } },
  {
    files: ['{src,demo-service,testing,e2e}/**/*.{ts,vue}'],
    rules: { '@typescript-eslint/no-floating-promises': 'error' },
  },
  {
    rules: {
      // The type checker knows the names; these rules only repeat it, or forbid names the screens are given.
      'no-undef': 'off',
      'vue/multi-word-component-names': 'off',
      '@typescript-eslint/no-unused-vars': ['error', { argsIgnorePattern: '^_', varsIgnorePattern: '^_' }],
      '@typescript-eslint/no-empty-object-type': ['error', { allowInterfaces: 'with-single-extends' }],
      eqeqeq: ['error', 'always'],
      'vue/no-v-html': 'error',
    },
  },
  {
    files: ['**/*.test.ts'],
    rules: {
      'no-restricted-properties': [
        'error',
        {
          object: 'vi',
          property: 'waitFor',
          message:
            'It gives up after a second, which a busy machine exceeds: take waitFor of the test tools.',
        },
      ],
    },
  },
  {
    files: ['src/visitor/**/*.vue'],
    rules: {
      'vue/no-restricted-syntax': [
        'error',
        { selector: 'VElement[rawName=/^(el-|El[A-Z])/]', message: withoutKit.message },
      ],
    },
  },
  {
    files: ['src/**/*.vue'],
    ignores: ['src/visitor/**'],
    rules: {
      'vue/no-restricted-syntax': [
        'error',
        {
          selector: "VElement[rawName='el-table-column']",
          message: 'It knows nothing of its rows. Take `columnOf<Row>()` of core/ui/column.',
        },
      ],
    },
  },
  ...['core', ...folders.filter((folder) => folder !== 'app')].map(oneWay),
  {
    files: ['demo-service/**/*.ts'],
    ignores: ['demo-service/areas.ts'],
    rules: {
      'no-restricted-imports': [
        'error',
        {
          patterns: [
            {
              regex: '(^|/)(\\w+)/\\2$',
              message:
                'Answers stand on rules, never the other way round: what others need moves into a file beside it.',
            },
          ],
        },
      ],
    },
  },
  {
    files: ['demo-service/**/*Seeds.ts'],
    rules: {
      '@typescript-eslint/no-restricted-imports': [
        'error',
        {
          patterns: [
            {
              regex: '^\\./\\w+(Book|Orders|Refunds)$',
              allowTypeImports: true,
              message:
                'A book knows its seeds, not they it: say what happened, and let the book enter it by its rules.',
            },
          ],
        },
      ],
    },
  },
)
