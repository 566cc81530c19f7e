import '@/platform/pushTask';
import '@/bootstrap';
import { registerRootComponent } from 'expo';
import { ApplicationRoot } from '@/ApplicationRoot';

registerRootComponent(ApplicationRoot);
