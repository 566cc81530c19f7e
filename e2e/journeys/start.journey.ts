import { journey } from '../harness';

journey('the app shows its mark on every size', async ({ openApp }) => {
  const phone = await openApp({ size: 'phone' });
  await phone.see('TAVOLEX');
  const tablet = await openApp({ size: 'tablet' });
  await tablet.see('TAVOLEX');
});
