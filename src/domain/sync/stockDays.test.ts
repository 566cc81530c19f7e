import { openOrders, StockDay } from '@/testing/evenings/stockDay';
import { testEvenings } from '@/testing/evenings/testEvenings';

const title = 'days of goods, waste and sales without a network: the stock is what is in the storeroom';

testEvenings(20, title, 500, (bench) => {
  const orders = openOrders(bench);
  return async (random) => {
    await new StockDay(bench, random, orders).run(4 + Math.floor(random() * 10));
  };
});
