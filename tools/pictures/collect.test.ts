import { tablePictures } from 'content/tables/pictures';
import { expect, it, vi } from 'vitest';
import { collect } from './collect';

vi.mock('content/tables/pictures', { spy: true });

it('all pictures that tables and screens use are drawn; a missing one gets a stand-in and is reported', () => {
    const asked = tablePictures();
    expect(collect().missing).toEqual([]);
    vi.mocked(tablePictures).mockReturnValueOnce([...asked, 'staff_of_nobody']);
    const { missing, groups } = collect();
    expect(missing).toEqual(['staff_of_nobody']);
    expect(groups.missing).toHaveProperty('staff_of_nobody');
});
