import { useQuery } from '@tanstack/react-query';
import { useRef, useState } from 'react';
import { ScrollView, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { useStore } from '@/foundation/flow/store';
import { language, type AppLocale } from '@/foundation/i18n/language';
import { useTexts, type Translate } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { typography } from '@/foundation/theme/tokens';
import { Button } from '@/foundation/ui/Button';
import { Loaded } from '@/foundation/ui/page/Loaded';
import { Sheet } from '@/foundation/ui/layers/Sheet';
import { SheetAction } from '@/foundation/ui/layers/SheetAction';
import { SNUG_TEXT } from '@/foundation/ui/snugText';
import { Tappable } from '@/foundation/ui/Tappable';
import { getEnglishChinaCityName, getEnglishChinaProvinceName } from './regionEnglishNames';
import { getIso2ForZhCountry } from './countryList';
import { intlCityList, formatIntlPickerLabel, citiesQuery, intlStateList } from './regionData';
import {
  formatRegionTriple,
  getCityOptions,
  getCountryOptions,
  getIntlStateIsoForProvince,
  getProvinceOptions,
  INTL_PROVINCE_COUNTRY_ONLY,
  INTL_REGION_PLACEHOLDER,
  localizeChinaRegionLabel,
  localizeCountryLabel,
  parseRegionTriple,
  type RegionTriple,
} from './regionTriple';

const ROW = 44;
const ROWS_SHOWN = 6;
const CHINA = '中国';

interface RegionPickerProps {
  visible: boolean;
  /** As it is stored; "" when there is none. */
  initialRegion: string;
  onClose(): void;
  /** Null hides the region. */
  onConfirm(region: string | null): void;
}

/** Country, state and city side by side. */
export function RegionCascadePickerModal(props: RegionPickerProps) {
  const { visible, onClose, onConfirm } = props;
  const t = useTexts();
  const cities = useQuery({ ...citiesQuery, enabled: visible });
  const hide = () => {
    onConfirm(null);
    onClose();
  };
  return (
    <Sheet
      visible={visible}
      onClose={onClose}
      title={t('userProfile.regionPickerTitle')}
      left={<SheetAction label={t('common.cancel')} onPress={onClose} />}
      right={<SheetAction isMain label={t('userProfile.regionPickerHide')} onPress={hide} />}
    >
      <Loaded query={cities} failed="loading.pageError">
        {() => <Columns key={props.initialRegion} {...props} />}
      </Loaded>
    </Sheet>
  );
}

/** The stored region where the lists have it, else their first entries. */
function startingAt(stored: string): RegionTriple {
  const wanted = parseRegionTriple(stored);
  const pick = (choices: readonly string[], choice: string) =>
    choices.includes(choice) ? choice : (choices[0] ?? '');
  const country = pick(getCountryOptions(), wanted.country);
  const province = pick(getProvinceOptions(country), wanted.province);
  return {
    country,
    province,
    city: pick(getCityOptions(country, province, wanted.city), wanted.city),
  };
}

/** China first; the others as their readers look for them, by pinyin or by the alphabet. */
function countriesFor(locale: AppLocale): readonly string[] {
  const [first = '', ...others] = getCountryOptions();
  if (locale === 'zh') return [first, ...others];
  const name = (country: string) => localizeCountryLabel(country, locale);
  return [first, ...others.sort((one, other) => name(one).localeCompare(name(other), 'en'))];
}

const firstCity = (country: string, province: string) => getCityOptions(country, province)[0] ?? '';

function provinceLabel(country: string, province: string, locale: AppLocale, t: Translate) {
  if (country === CHINA) return locale === 'zh' ? province : getEnglishChinaProvinceName(province);
  if (province === INTL_PROVINCE_COUNTRY_ONLY) return t('userProfile.intlCountryOnlyRow');
  const state = intlStateList(getIso2ForZhCountry(country) ?? '').find(
    ({ name }) => name === province,
  );
  return state ? formatIntlPickerLabel(state, locale) : province;
}

function cityLabel({ country, province }: RegionTriple, city: string, locale: AppLocale) {
  if (country === CHINA) return locale === 'zh' ? city : getEnglishChinaCityName(city);
  const code = getIntlStateIsoForProvince(country, province) ?? '';
  const listed = intlCityList(getIso2ForZhCountry(country) ?? '', code).find(
    ({ name }) => name === city,
  );
  return listed ? formatIntlPickerLabel(listed, locale) : city;
}

function Columns({ initialRegion, onClose, onConfirm }: RegionPickerProps) {
  const t = useTexts();
  const locale = useStore(language);
  const common = commonStylesFor(useAppTheme().theme);
  const [chosen, setChosen] = useState(() => startingAt(initialRegion));
  const { country, province, city } = chosen;
  const isComplete =
    country === CHINA
      ? province !== '' && city !== ''
      : province !== '' && province !== INTL_REGION_PLACEHOLDER;
  const preview = formatRegionTriple(
    localizeCountryLabel(country, locale),
    localizeChinaRegionLabel(province, locale),
    localizeChinaRegionLabel(city, locale),
  );

  const handleSelectCountry = (next: string) => {
    const first = getProvinceOptions(next)[0] ?? '';
    setChosen({ country: next, province: first, city: firstCity(next, first) });
  };
  const save = () => {
    onConfirm(formatRegionTriple(country, province, city));
    onClose();
  };
  return (
    <>
      <Text numberOfLines={2} style={common.subText}>
        {preview && t('userProfile.regionValueLine', { region: preview })}
      </Text>
      <View style={styles.columns}>
        <PickerLabeledColumn
          key={locale}
          values={countriesFor(locale)}
          selectedValue={country}
          labelOf={(value) => localizeCountryLabel(value, locale)}
          onSelect={handleSelectCountry}
        />
        <PickerLabeledColumn
          key={country}
          values={getProvinceOptions(country)}
          selectedValue={province}
          labelOf={(value) => provinceLabel(country, value, locale, t)}
          onSelect={(next) =>
            setChosen({ country, province: next, city: firstCity(country, next) })
          }
        />
        <PickerLabeledColumn
          key={`${country} ${province}`}
          values={getCityOptions(country, province, city)}
          selectedValue={city}
          labelOf={(value) => cityLabel(chosen, value, locale)}
          onSelect={(next) => setChosen({ ...chosen, city: next })}
        />
      </View>
      {country !== CHINA && <Text style={common.subText}>{t('userProfile.regionIntlHint')}</Text>}
      <Button label={t('userProfile.regionPickerDone')} disabled={!isComplete} onPress={save} />
    </>
  );
}

/** Whether a column has no room for a word of the label in letters of the usual size. */
function hasLongWord(label: string, windowWidth: number): boolean {
  const lettersInRow = (windowWidth - 60) / 24;
  return label.split(/[\s-]|(?=（)/).some((word) => word.length > lettersInRow);
}

interface ColumnProps {
  values: readonly string[];
  selectedValue: string;
  labelOf(value: string): string;
  onSelect(value: string): void;
}

function PickerLabeledColumn({ values, selectedValue, labelOf, onSelect }: ColumnProps) {
  const { v9 } = useAppTheme().theme;
  const { width } = useWindowDimensions();
  const list = useRef<ScrollView>(null);
  // Scrolls to the chosen row, with two rows above it.
  const showChosen = () =>
    list.current?.scrollTo({ y: ROW * (values.indexOf(selectedValue) - 2), animated: false });
  return (
    <ScrollView ref={list} role="radiogroup" onLayout={showChosen} style={styles.column}>
      {values.map((value) => {
        const isSelected = value === selectedValue;
        const isNothing = value === INTL_REGION_PLACEHOLDER;
        const label = isNothing ? INTL_REGION_PLACEHOLDER : labelOf(value);
        return (
          <Tappable
            key={value}
            feedback="highlight"
            role="radio"
            aria-checked={isSelected}
            onPress={() => onSelect(value)}
            style={[styles.row, isSelected && { backgroundColor: v9.brandSoft }]}
          >
            <Text
              {...SNUG_TEXT}
              numberOfLines={2}
              style={[
                styles.label,
                { color: isNothing ? v9.textSub : isSelected ? v9.brandDeep : v9.textTitle },
                isSelected && styles.strong,
                isNothing && styles.nothing,
                hasLongWord(label, width) && styles.small,
              ]}
            >
              {label}
            </Text>
          </Tappable>
        );
      })}
    </ScrollView>
  );
}

const styles = StyleSheet.create({
  columns: { flexDirection: 'row', gap: 2, height: ROW * ROWS_SHOWN },
  column: { flex: 1 },
  row: { height: ROW, justifyContent: 'center', paddingHorizontal: 4, borderRadius: 10 },
  label: { ...typography.base },
  small: { ...typography.caption },
  strong: { fontWeight: '600' },
  nothing: { textAlign: 'center' },
});
