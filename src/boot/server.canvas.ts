/** Where the game's server is, in the words of the settings. Hosts without a page have no address of their own. */
export const serverSettings = (domains: string[]) => {
    const [, scheme, host, port] = /^(https?):\/\/([^/:]+)(?::(\d+))?/.exec(domains[0]) ?? [];
    if (!host) throw new Error(`${domains[0]} is not the address of a server`);
    return {
        domains,
        remote: host,
        remoteBase: host,
        remoteDomain: host,
        main: host,
        remotePort: Number(port ?? (scheme === 'https' ? 443 : 80)),
    };
};
