/** What the app keeps on a device that prints on these printers of the sandbox. */
export function printerSettings(printers: { billing?: number; kitchen?: number }): Record<string, string> {
  const state = Object.entries(printers).map(([use, port]) => {
    const address = `tcp://127.0.0.1:${port}`;
    return [`${use}Printer`, { id: address, address, name: `Printer ${port}`, connectionType: 'lan' }];
  });
  return { 'tavolex-printer-prefs-v1': JSON.stringify({ state: Object.fromEntries(state), version: 0 }) };
}

/** The app's first page, for a browser in which nobody has chosen printers: its first sale shall print a receipt. */
export function withSamplePrinters(page: string): string {
  const settings = JSON.stringify(printerSettings({ billing: 9100, kitchen: 9101 }));
  const script = `for (const [name, text] of Object.entries(${settings}))
      if (localStorage.getItem(name) === null) localStorage.setItem(name, text);`;
  return page.replace('</head>', () => `<script>${script}</script></head>`);
}
