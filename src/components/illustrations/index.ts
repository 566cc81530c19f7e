export {
  ILLUSTRATION_FPS_TARGET,
  MotionPresets,
  useFadeUpEntry,
  useFloatMotion,
  usePulseMotion,
  useShakeMotion,
  useSuccessPop,
} from './motion';
export {
  getIllustrationEntry,
  getIllustrationTitle,
  ILLUSTRATION_SCENE_KEYS,
  type IllustrationSceneKey,
  illustrationRegistry,
  resolveIllustrationComponent,
} from './registry';
export { IllustrationTokens, type IllustrationVariant } from './tokens';
