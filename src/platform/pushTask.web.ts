/*
 * Resumes listening for push messages at load when a token is stored.
 */
import { resumePush } from './push';

resumePush();
