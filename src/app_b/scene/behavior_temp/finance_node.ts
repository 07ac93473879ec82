/*
 * Sends a character to its own `station` and has it do `fin_work` there.
 */
import { findOwn, getDirectionBt, getMoveBt, getOverBt, inState, use } from './basis_tool';

export const FinanceCompleteNode = {
    goFinancialWork: () =>
        inState('go_counter', findOwn('station'), getMoveBt(), getDirectionBt(), use('fin_work'), getOverBt(null)),
};
