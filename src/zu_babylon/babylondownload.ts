/** The game has its own loading screen; this one keeps the 3D engine from drawing another. */
export const BABYLONLoading = {
    loadingUIBackgroundColor: 'gold',
    loadingUIText: '',
    displayLoadingUI(): void {},
    hideLoadingUI(): void {},
};
