/*
 * Checks the size at which scenes are drawn, read from the rendered `Svg`, and that an unknown key
 * yields neither a drawing nor a title.
 */
import { render, screen } from '@testing-library/react-native';
import { Svg } from 'react-native-svg';
import { AppIllustration } from './AppIllustration';
import { getIllustrationTitle, type IllustrationSceneKey } from './registry';

test.each<[IllustrationSceneKey, object, [number, number]]>([
  ['empty-inventory', {}, [240, 180]],
  ['empty-inventory', { size: 'lg' }, [280, 210]],
  ['loading-analytics', { size: 150 }, [150, 113]],
  ['loading-analytics', { size: 190 }, [190, 143]],
  ['empty-no-orders', { size: 'huge' }, [240, 180]],
  ['splash-chef-setup', { size: 'huge' }, [280, 210]],
])('%s with %j is %j', (scene, props, [width, height]) => {
  // Heights are three quarters of the width, rounded: 150 gives 112.5 and so 113. The unknown size
  // "huge" leaves the width undefined, so each scene uses its own default, 240 or 280.
  render(<AppIllustration scene={scene} animate={false} {...props} />);
  expect(screen.UNSAFE_getByType(Svg).props).toMatchObject({ width, height });
});

test('an unknown scene takes no room', () => {
  const unknown = 'empty-fridge' as IllustrationSceneKey;
  expect(render(<AppIllustration scene={unknown} />).toJSON()).toBeNull();
  expect(getIllustrationTitle(unknown)).toBe('');
});
