/*
 * Renders the chart with sales from hour 11 on and checks that it scrolls there as soon as its
 * content has a size.
 */
import { fireEvent, screen } from '@testing-library/react-native';
import { ScrollView } from 'react-native';
import { renderInApp } from '@/testing/renderInApp';
import { HourlyChart } from './HourlyChart';
import { hourlyChartLayout, hourStats } from './hourly';

test('the whole day opens where its sales begin, not at empty bars', async () => {
  const rows = Array.from({ length: 24 }, (_, hour) => ({ hour, total: hour < 11 ? 0 : 400, count: 1 }));
  await renderInApp(
    <HourlyChart rows={rows} stats={hourStats(rows, 0)} chosenHour={null} onHour={() => {}} />,
  );
  const chart = screen.UNSAFE_getByType(ScrollView);
  const scrollTo = jest.spyOn(chart.instance, 'scrollTo');
  fireEvent(chart, 'contentSizeChange', 800, 200);
  // Sales begin at index 11 and one empty column stays before them, so the offset is 10 columns
  // with their gaps.
  const { colW, gap } = hourlyChartLayout(24, 0);
  expect(scrollTo).toHaveBeenCalledWith({ x: 10 * (colW + gap), animated: false });
});
