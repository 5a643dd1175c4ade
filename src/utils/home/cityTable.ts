interface CityTable {
  data: {
    provinceCode: string
    provinceName: string
    cityList?: {
      cityCode: string
      cityName: string
      countyList?: { countryCode: string; countryName: string }[]
    }[]
  }[]
}

/** A province, a city or a county, with the divisions that lie in it. */
export interface Division {
  code: string
  name: string
  parts: Division[]
}

/** The table is large and seldom needed, so it is a download of its own. */
export async function loadProvinces(): Promise<Division[]> {
  const table: CityTable = (await import('./cityTable.json')).default
  return table.data.map(({ provinceCode, provinceName, cityList = [] }) => ({
    code: provinceCode,
    name: provinceName,
    parts: cityList.map(({ cityCode, cityName, countyList = [] }) => ({
      code: cityCode,
      name: cityName,
      parts: countyList.map(({ countryCode, countryName }) => ({
        code: countryCode,
        name: countryName,
        parts: [],
      })),
    })),
  }))
}
