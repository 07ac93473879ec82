/** Empty loading screen, since the game has its own. */
export const BABYLONLoading = {
    loadingUIBackgroundColor: 'gold',
    loadingUIText: '',
    displayLoadingUI(): void {},
    hideLoadingUI(): void {},
};
