/** Work of one queue runs in the order of the calls, work of different queues side by side. */
export function workQueues() {
  const ends = new Map<string, Promise<void>>();
  return <Result>(queue: string, work: () => Promise<Result>): Promise<Result> => {
    const result = (ends.get(queue) ?? Promise.resolve()).then(work);
    const leave = () => {
      if (ends.get(queue) === end) ends.delete(queue);
    };
    // Whoever asked for the work hears of its failure; the next in the queue runs all the same.
    const end = result.then(leave, leave);
    ends.set(queue, end);
    return result;
  };
}
