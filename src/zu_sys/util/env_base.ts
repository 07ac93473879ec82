/** Names of settings in `Env`. */
export const CommonKey = {
    EXE: 'exe',
    UserAgent: 'user_agent',
    MobileAssetPath: 'mobile_asset_path',
    WindowsAssetPath: 'windows_asset_path',
    AssetDependPath: 'asset_depend_path',
    ResTimeout: 'res_timeout',
    ResCacheTotalSize: 'res_cache_total_size',
    ResCacheSize: 'res_cache_size',
    ResCacheMaxSize: 'res_cache_max_size',
} as const;
