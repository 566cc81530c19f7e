/** A load as the query library tells of it. A hook that joins two queries gives the same. */
export interface Load<Data> {
  /** Undefined until something was loaded. */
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
