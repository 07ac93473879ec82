/** Returns the settings for the address of the game server, which is the first of `domains`. */
export const serverOf = (domains: string[]) => {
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
