import { afterAll, expect, it, vi } from 'vitest';
import { closeBrowser } from './game';
import { openNewGame, playAll } from './players/principal';

vi.setConfig({ testTimeout: 600_000 });

afterAll(closeBrowser);

it('a new player who follows the finger can finish the guides', async () => {
    const game = await openNewGame();
    await playAll(game);
    expect(game.errors).toEqual([]);
    await game.close();
});
