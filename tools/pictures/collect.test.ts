import { tablePictures } from 'content/tables/pictures';
import { expect, it, vi } from 'vitest';
import { collect } from './collect';

vi.mock('content/tables/pictures', { spy: true });

it('all pictures that tables and screens ask for are drawn; one that is not gets a stand-in and is named', () => {
    const asked = tablePictures();
    expect(collect().missing).toEqual([]);
    vi.mocked(tablePictures).mockReturnValueOnce([...asked, 'staff_of_nobody']);
    const { missing, groups } = collect();
    expect(missing).toEqual(['staff_of_nobody']);
    expect(groups.missing).toHaveProperty('staff_of_nobody');
});
