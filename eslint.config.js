/*
 * Builds the lint configuration from the recommended sets, followed by the project's own rules,
 * which are mostly limited to certain files. The folder list drives the import boundaries: each
 * name becomes one entry through `importRules`, and the exported list spreads these entries in.
 * TypeScript files and the scripts of Vue components share one parser, which supplies the types
 * that the promise rule needs. The message of `noElementPlus` serves two bans for visitors, one on
 * imports and one on template tags.
 */
import js from '@eslint/js'
import vue from 'eslint-plugin-vue'
import ts from 'typescript-eslint'
import { parser } from './scripts/typedFiles.mjs'

/*
 * Imports have one direction: `app` can import everything, `core` none of the others, and every other folder only
 * `core` and itself. Code that two folders need moves into `core`.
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

/** Element Plus is too heavy for visitors, who use mobile networks. Only the consoles load it. */
const noElementPlus = {
  regex: '^(@?element-plus|@/core/(ui|orders|shifts|accounts)/)',
  message:
    'This loads Element Plus. Use the components of @/visitor/ui, or load it with import() when it opens.',
}

const importRules = (folder) => ({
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
            message: `"${folder}" may import only "core" and itself. Move shared code into src/core.`,
          },
          {
            regex: '^#(demo|testing)',
            message: 'The demo service and the test tools are not part of the client.',
          },
          ...(folder === 'visitor' ? [noElementPlus] : []),
        ],
      },
    ],
  },
})

/**
 * When two entries set the same rule for a file, the later options replace the earlier ones and
 * are not merged. So the import patterns of a folder must stay together in `importRules`, and the
 * two `vue/no-restricted-syntax` entries must cover separate files. A `Seeds.ts` file gets both
 * import bans of the demo service because they use different rules, the core one and the
 * TypeScript one. The pattern with `\\2` matches a file named like its folder, such as
 * `./orders/orders`. `app` is filtered out of the import entries, so it can import every folder.
 */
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
      // The type checker already knows all names, and the required names of some screens have only one word.
      'no-undef': 'off',
      'vue/multi-word-component-names': 'off',
      '@typescript-eslint/no-unused-vars': ['error', { argsIgnorePattern: '^_', varsIgnorePattern: '^_' }],
      '@typescript-eslint/no-empty-object-type': ['error', { allowInterfaces: 'with-single-extends' }],
      eqeqeq: ['error', 'always'],
      'vue/no-v-html': 'error',
    },
  },
  {
    files: ['src/**/*.{ts,vue}'],
    ignores: ['**/*.test.ts'],
    rules: {
      'no-restricted-syntax': [
        'error',
        {
          selector:
            "ExpressionStatement > :matches(AwaitExpression, UnaryExpression[operator='void']) > CallExpression[callee.name=/^(ask|confirmed|may[A-Z]\\w*)$/][arguments.length>0]",
          message: 'The user may answer no: `if (!(await confirmed(…))) return`.',
        },
      ],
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
            'It gives up after one second, which is too short for a busy machine. Use waitFor of the test tools.',
        },
      ],
    },
  },
  {
    files: ['src/visitor/**/*.vue'],
    rules: {
      'vue/no-restricted-syntax': [
        'error',
        { selector: 'VElement[rawName=/^(el-|El[A-Z])/]', message: noElementPlus.message },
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
          message: 'Its rows have no type. Use `columnOf<Row>()` of core/ui/column.',
        },
      ],
    },
  },
  ...['core', ...folders.filter((folder) => folder !== 'app')].map(importRules),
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
                'Only areas.ts can import this file, which answers calls. Move what others need into a file beside it.',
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
                'Seeds can import only types from a book. The book imports the seeds, and stores them by its own rules.',
            },
          ],
        },
      ],
    },
  },
)
