export * from 'zu_common/gateway/util';
