import '@/platform/pushTask';
import '@/bootstrap';
import { registerRootComponent } from 'expo';
import { ApplicationRoot } from '@/ApplicationRoot';
import { DevPage } from '@/screens/dev/devPage';

registerRootComponent(DevPage ?? ApplicationRoot);
