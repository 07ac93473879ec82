import * as BatchLoad from './load/batch_load';
import { setCfgHandler } from './load/cfg_tools';
import { loadAudio, loadFile, loadFont, loadImage } from './load/object_load';
import { loadRes } from './load/res_load';
import * as event from './native/base/event';
import { Native } from './native/index';
import * as HTTP from './net/http';
import { createCanvas } from './render/canvas';
import { createImage } from './render/image';
import { resetSize } from './setup/main';
import { Store } from './store/store';
import { BaseTools } from './util/base_tools';
import { Depend } from './util/depend';
import { Env } from './util/env';
import * as Log from './util/log';
import * as Module from './util/mod';
import * as Time from './util/time';
import * as UTF8 from './util/utf8';

/** API of the system layer for all layers above it. */
export const ZUSYS = {
    Env,
    Log,
    Time,
    UTF8,
    Module,
    BaseTools,
    resetSize,
    Depend,
    HTTP,
    Store,
    BatchLoad,
    ResLoadTool: { loadRes, loadAudio, loadFile, loadFont, loadImage },
    setCfgHandler,
    createImage,
    createCanvas,
    event,
    Native,
};
