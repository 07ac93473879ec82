import type { WindowsHost } from '../host/windows';
import { installPage } from './install.canvas';
import { style } from './minx.windows';
import { page } from './window.windows';
import './screen_event.windows';

installPage(page);
style((globalThis as unknown as WindowsHost).canvas!);
