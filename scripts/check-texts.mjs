// Checks that the seven tables of texts agree with each other and with the code, and that every icon is registered.
import { readFileSync, readdirSync } from 'node:fs';
import { join } from 'node:path';
import ts from 'typescript';

const languages = ['en', 'fr', 'de', 'cn', 'hk', 'th', 'vi'];
const tables = 'src/assets/i18n';
const keyShape = /^[A-Z][A-Z0-9_]*(\.[A-Z0-9_]+)*$/;

// A literal in capitals is a key for certain when it has a group, or when it stands in one of these places.
const textCalls = /^(instant|text|stdAlert|stdConfirm|stdPrompt|errorAlert|presentToast|whileLoading)$/;
const textMembers =
  /^(title|subtitle|label|header|subHeader|message|text|placeholder|hint|caption|okText|cancelText|emptyText)$/;
/** Names and abbreviations that are the same in every language. */
const notKeys = new Set(['LDAP']);

const problems = [];

// The tables

/** The texts of a table by their full key ("GROUP.KEY"). */
function flatten(table, prefix = '') {
  return Object.entries(table).flatMap(([key, value]) =>
    typeof value === 'object' ? flatten(value, `${prefix}${key}.`) : [[prefix + key, value]],
  );
}

function checkOrder(language, table, group = '') {
  const keys = Object.keys(table);
  const misplaced = keys.find((key, i) => i > 0 && key < keys[i - 1]);
  if (misplaced) problems.push(`${language}.json: ${group}${misplaced} isn't in alphabetical order`);
  for (const key of keys) if (typeof table[key] === 'object') checkOrder(language, table[key], `${group}${key}.`);
}

const placeholders = (text) =>
  [...new Set(text.match(/{{\s*\w+\s*}}/g))]
    .map((p) => p.replace(/\s/g, ''))
    .sort()
    .join();

function readTexts(language) {
  const table = JSON.parse(readFileSync(join(tables, `${language}.json`), 'utf8'));
  checkOrder(language, table);
  return new Map(flatten(table));
}

const texts = readTexts('en');
for (const language of languages) {
  const others = language === 'en' ? texts : readTexts(language);
  for (const key of texts.keys()) if (!others.has(key)) problems.push(`${language}.json: ${key} is missing`);
  for (const [key, text] of others) {
    if (!texts.has(key)) problems.push(`${language}.json: ${key} isn't in en.json`);
    else if (typeof text !== 'string' || !text.trim()) problems.push(`${language}.json: ${key} is empty`);
    else if (placeholders(text) !== placeholders(String(texts.get(key))))
      problems.push(`${language}.json: ${key} has other {{placeholders}} than the English text`);
  }
}

// The code

const usedKeys = new Set();
const missing = new Map();
const icons = new Map();
const registeredIcons = new Set();

function seeText(literal, isText, place) {
  if (!keyShape.test(literal)) return;
  usedKeys.add(literal);
  if ((isText || literal.includes('.')) && !texts.has(literal) && !notKeys.has(literal)) missing.set(literal, place);
}

/** The literals of a template expression that are values, not what something is compared with. */
const values = (expression) =>
  [...expression.matchAll(/([=!]==?\s*)?'([^']*)'(\s*[=!]==?)?/g)]
    .filter(([, before, , after]) => !before && !after)
    .map(([, , literal]) => literal);

function readTemplate(html, place) {
  const template = html.replace(/<!--[^]*?-->/g, '');
  for (const [, literal] of template.matchAll(/'([^'\n]*)'/g)) seeText(literal, false, place);
  for (const [, piped] of template.matchAll(/'([^'\n]*)'\s*\|\s*translate/g)) seeText(piped, true, place);
  for (const [, group] of template.matchAll(/\(([^()]*)\)\s*\|\s*translate/g))
    for (const literal of values(group)) seeText(literal, true, place);
  for (const [, name, value] of template.matchAll(/\s([\w-]+)="([^"]*)"/g))
    seeText(value, textMembers.test(name), place);
  for (const [, name, value] of template.matchAll(/\s\[([\w-]+)\]="([^"]*)"/g))
    if (textMembers.test(name)) for (const literal of values(value)) seeText(literal, true, place);

  for (const [tag] of template.matchAll(/<ion-icon\b(?:"[^"]*"|[^>"])*>/g)) {
    const name = /\sname="([^"{]+)"/.exec(tag)?.[1];
    const bound = /\s\[name\]="([^"]*)"/.exec(tag)?.[1] ?? '';
    for (const icon of name ? [name] : values(bound)) icons.set(icon, place);
  }
  for (const [, icon] of template.matchAll(/\sicon="([^"{]+)"/g)) icons.set(icon, place);
}

/** The call or the member that a literal is meant for, through conditions, lists and fallbacks. */
function receiver(node) {
  const { parent } = node;
  if (ts.isCallExpression(parent)) {
    const { expression } = parent;
    return { call: ts.isPropertyAccessExpression(expression) ? expression.name.text : expression.getText() };
  }
  if (ts.isPropertyAssignment(parent) || ts.isPropertyDeclaration(parent)) return { member: parent.name.getText() };
  if (ts.isBinaryExpression(parent) && !['??', '||', '&&'].includes(parent.operatorToken.getText())) return {};
  const passesOn =
    (ts.isConditionalExpression(parent) && parent.condition !== node) ||
    [ts.isBinaryExpression, ts.isParenthesizedExpression, ts.isArrayLiteralExpression].some((is) => is(parent));
  return passesOn ? receiver(parent) : {};
}

function readCode(code, place) {
  const visit = (node) => {
    if (ts.isStringLiteralLike(node)) {
      const { call = '', member = '' } = receiver(node);
      if (member === 'template') readTemplate(node.text, place);
      else if (member === 'icon') icons.set(node.text, place);
      else seeText(node.text, textCalls.test(call) || textMembers.test(member), place);
    } else if (place.endsWith('icon-set.ts') && (ts.isExportSpecifier(node) || ts.isVariableDeclaration(node))) {
      registeredIcons.add(node.name.text);
    }
    ts.forEachChild(node, visit);
  };
  visit(ts.createSourceFile(place, code, ts.ScriptTarget.Latest, true));
}

for (const name of readdirSync('src', { recursive: true })) {
  const place = join('src', name);
  if (name.endsWith('.html')) readTemplate(readFileSync(place, 'utf8'), place);
  else if (/(?<!\.spec|\.d)\.ts$/.test(name)) readCode(readFileSync(place, 'utf8'), place);
}

for (const [key, place] of missing) problems.push(`${place}: no text for ${key}`);
for (const key of texts.keys()) if (!usedKeys.has(key)) problems.push(`en.json: nothing uses ${key}`);
for (const [icon, place] of icons) {
  const camelCase = icon.replace(/-(\w)/g, (_, letter) => letter.toUpperCase());
  if (icon && !registeredIcons.has(icon) && !registeredIcons.has(camelCase))
    problems.push(`${place}: the icon ${icon} isn't registered in src/components/icon-set.ts`);
}

if (problems.length) {
  console.error(problems.join('\n'));
  process.exit(1);
}
