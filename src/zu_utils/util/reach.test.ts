/*
 * Checks how reach looks up modules registered with the loader, and when it reports a missing one.
 * The order matters, because definitions stay in the loader for later steps.
 */
import 'zu_sys/util/loader';
import { expect, test, vi } from 'vitest';
import { reach } from './reach';
import { provide } from './reach.fixture';

const define = (name: string) => _$zu.define(name, ['require', 'exports', 'module'], () => {});

test('finds modules by name; a missing one is an error in the game, but not in a headless school', () => {
    const complain = vi.spyOn(console, 'error').mockImplementation(() => {});
    expect(reach('app_a/util/open')).toBeUndefined();
    expect(complain).not.toHaveBeenCalled();

    const popNew = vi.fn();
    provide('app_a/util/open', { popNew });
    reach('app_a/util/open')?.popNew('a-screen');
    expect(popNew).toHaveBeenCalledWith('a-screen');

    // Once this module itself is defined, a failed lookup is also logged.
    define('zu_utils/util/reach');
    expect(reach('zu_gui/main')).toBeUndefined();
    expect(complain).toHaveBeenCalledWith('zu_gui/main failed:', expect.any(Error));
});
