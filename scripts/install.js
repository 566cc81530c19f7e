// biome-ignore-all lint/style/useNodejsImportProtocol: an old Node.js doesn't know it.
// Runs before every command. Plain old JavaScript, so that a Node.js too old for the rest can still say so.
const { spawn } = require('child_process');
const fs = require('fs');
const path = require('path');

const root = path.join(__dirname, '..');
const readJson = (file) => JSON.parse(fs.readFileSync(path.join(root, file), 'utf8'));

function fail(sentence) {
  console.error(`\n${sentence}\n`);
  process.exit(1);
}

function isOldNode() {
  const needed = readJson('package.json').engines.node.match(/\d+/g).map(Number);
  const own = process.versions.node.split('.').map(Number);
  const at = needed.findIndex((part, index) => part !== own[index]);
  return at >= 0 && own[at] < needed[at];
}

/** npm notes in node_modules what it has put there, as its last step: a broken-off installation leaves no note. */
function isInstalled() {
  const note = 'node_modules/.package-lock.json';
  if (!fs.existsSync(path.join(root, note))) return false;
  const installed = readJson(note).packages;
  const wanted = Object.entries(readJson('package-lock.json').packages);
  return wanted.every(([name, { version, optional }]) => {
    if (name === '') return true;
    return installed[name] ? installed[name].version === version : optional;
  });
}

if (isOldNode()) {
  fail(
    `This project needs Node.js ${readJson('package.json').engines.node.slice(2)} or newer; this is ${process.version}.`,
  );
}
if (!isInstalled()) {
  console.log('Installing the packages of package-lock.json; the first time this takes a minute or two.');
  const npm = spawn('npm', ['ci', '--include=dev', '--loglevel=error'], {
    cwd: root,
    stdio: 'inherit',
    shell: process.platform === 'win32',
    // Only uploads of crash reports' source maps need this program, and fetching it fails on closed networks.
    env: { ...process.env, SENTRYCLI_SKIP_DOWNLOAD: '1' },
  });
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP']) {
    process.on(signal, () => {
      // Asked to stop, npm would first finish its downloads, and get in the way of the next installation.
      npm.kill('SIGKILL');
      process.exit(1);
    });
  }
  npm.on('close', (status) => {
    if (status !== 0) fail('The packages could not be installed: see the messages of npm above.');
  });
}
