// Compiles the client once, for lint rules that need types. By default, the linter would compile it again for every
// component, because it changes the component's script.
import ts from 'typescript'
import { parser as tsParser } from 'typescript-eslint'
import { parseForESLint } from 'vue-eslint-parser'

/** A component's script as the linter will read it: with small changes by the parser for components. */
function scriptOf(component) {
  let script = ''
  const parser = {
    parseForESLint(code, options) {
      // It may also be called for parts of the script. The longest code is the whole script.
      if (code.length > script.length) script = code
      return tsParser.parseForESLint(code, options)
    },
  }
  const elements = component.match(/^<script[^]*?^<\/script>/gm) ?? []
  parseForESLint(elements.join('\n'), { filePath: 'a.vue', parser, sourceType: 'module' })
  return script
}

/** The client as one TypeScript program, in which each component is replaced by its script. */
function wholeProgram() {
  const { config } = ts.readConfigFile('tsconfig.json', ts.sys.readFile)
  const vue = { extension: '.vue', isMixedContent: true, scriptKind: ts.ScriptKind.Deferred }
  const { fileNames, options } = ts.parseJsonConfigFileContent(
    config,
    ts.sys,
    process.cwd(),
    {},
    undefined,
    undefined,
    [vue],
  )
  const host = ts.createCompilerHost({ ...options, allowNonTsExtensions: true }, true)
  const { getSourceFile } = host
  host.getSourceFile = (name, target, ...rest) =>
    name.endsWith('.vue')
      ? ts.createSourceFile(name, scriptOf(ts.sys.readFile(name)), target, true, ts.ScriptKind.TS)
      : getSourceFile(name, target, ...rest)
  return ts.createProgram(fileNames, { ...options, allowNonTsExtensions: true }, host)
}

const program = wholeProgram()

/** Parses files of the program with their types, and expressions in templates without. */
export const parser = {
  parseForESLint: (code, options) =>
    tsParser.parseForESLint(code, {
      ...options,
      programs: program.getSourceFile(options.filePath)?.text === code ? [program] : undefined,
    }),
}
