import '@/platform/pushTask';
import '@/app/bootstrap';
import { registerRootComponent } from 'expo';
import { ApplicationRoot } from '@/app/ApplicationRoot';
import { DevPage } from '@/screens/dev/devPage';

registerRootComponent(DevPage ?? ApplicationRoot);
