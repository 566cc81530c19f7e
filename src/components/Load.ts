/** A load as the query library describes it. A hook that joins two queries returns the same shape. */
export interface Load<Data> {
  /** Undefined until a load has succeeded. */
  data: Data | undefined;
  isError: boolean;
  refetch: () => Promise<unknown>;
}

/** A list that the server gives in pages. */
export interface PagedLoad<Data> extends Load<Data> {
  hasNextPage?: boolean;
  isFetching?: boolean;
  isFetchingNextPage?: boolean;
  isFetchNextPageError?: boolean;
  fetchNextPage?: () => Promise<unknown>;
}
