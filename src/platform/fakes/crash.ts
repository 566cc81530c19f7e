export { crash } from '../crash.web';
