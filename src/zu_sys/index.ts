import * as event from './native/base/event';
import { BaseTools } from './util/base_tools';
import { Env } from './util/env';
import * as Log from './util/log';
import * as Module from './util/mod';
import * as Time from './util/time';
import * as UTF8 from './util/utf8';

/** What the system layer offers to everything above it. */
export const ZUSYS = { Env, Log, Time, UTF8, Module, BaseTools, event };
