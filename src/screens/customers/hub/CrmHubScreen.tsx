/*
 * Holds the hub's three tabs together with the search text and segment of the customers tab. Only
 * the chosen tab is mounted, so that state lives here and is still there when staff come back. The
 * home tab and the floating button reach a filtered list through `show`, while the tab bar changes
 * the tab alone.
 */
import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { TabBar } from '@/components/TabBar';
import { CrmFab } from './CrmFab';
import { HubCustomers, type HubSegment } from './HubCustomers';
import { HubHome } from './HubHome';
import { HubMore } from './HubMore';

type Tab = 'home' | 'customers' | 'more';

export function CrmHubScreen() {
  const navigation = useNavigation();
  const [tab, setTab] = useState<Tab>('home');
  const [text, setText] = useState('');
  const [segment, setSegment] = useState<HubSegment>('all');
  // Both updates land in the same render, so the customers tab opens with the wanted segment and
  // doesn't ask for the old one first. The search text stays: after a search for "ravi", 'today'
  // shows today's customers who match "ravi".
  const show = (wanted: HubSegment) => {
    setSegment(wanted);
    setTab('customers');
  };
  // Shared by the home tab, the empty customers list and the floating button, so they all lead to
  // the same screen.
  const add = () => navigation.navigate('CrmAddCustomer');
  return (
    <View style={styles.fill}>
      <View style={styles.fill}>
        {tab === 'home' && <HubHome onAdd={add} onShow={show} />}
        {tab === 'customers' && (
          <HubCustomers
            text={text}
            onChangeText={setText}
            segment={segment}
            onChangeSegment={setSegment}
            onAdd={add}
          />
        )}
        {tab === 'more' && <HubMore />}
        <CrmFab
          actions={[
            { key: 'add', label: 'Add customer', icon: 'person-add-outline', onPress: add },
            { key: 'today', label: "Today's customers", icon: 'today-outline', onPress: () => show('today') },
            {
              key: 'search',
              label: 'Search customers',
              icon: 'search-outline',
              // Changes only the tab, so the segment and text last used are still in place, unlike
              // the entries that go through `show`.
              onPress: () => setTab('customers'),
            },
            {
              key: 'inactive',
              label: 'Inactive 90 days',
              icon: 'moon-outline',
              onPress: () => show('inactive90'),
            },
          ]}
        />
      </View>
      <TabBar
        value={tab}
        onChange={setTab}
        tabs={[
          { key: 'home', label: 'Home', icon: 'home-outline', activeIcon: 'home' },
          { key: 'customers', label: 'Customers', icon: 'people-outline', activeIcon: 'people' },
          { key: 'more', label: 'More', icon: 'grid-outline', activeIcon: 'grid' },
        ]}
      />
    </View>
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
