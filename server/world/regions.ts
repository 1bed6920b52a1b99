import type { Region } from '../../src/api/region'

/**
 * Provinces with their cities: code, initial, name; a city's code continues its province's first two digits.
 * Municipalities and the two special regions count as cities themselves and have none below them.
 * Counties and towns that answer to their province directly stand among its cities.
 */
const source = `
110000B北京市
120000T天津市
130000H河北省: 0100S石家庄市 0200T唐山市 0300Q秦皇岛市 0400H邯郸市 0500X邢台市 0600B保定市 0700Z张家口市 0800C承德市 0900C沧州市 1000L廊坊市 1100H衡水市
140000S山西省: 0100T太原市 0200D大同市 0300Y阳泉市 0400C长治市 0500J晋城市 0600S朔州市 0700J晋中市 0800Y运城市 0900X忻州市 1000L临汾市 1100L吕梁市
150000N内蒙古自治区: 0100H呼和浩特市 0200B包头市 0300W乌海市 0400C赤峰市 0500T通辽市 0600E鄂尔多斯市 0700H呼伦贝尔市 0800B巴彦淖尔市 0900W乌兰察布市 2200X兴安盟 2500X锡林郭勒盟 2900A阿拉善盟
210000L辽宁省: 0100S沈阳市 0200D大连市 0300A鞍山市 0400F抚顺市 0500B本溪市 0600D丹东市 0700J锦州市 0800Y营口市 0900F阜新市 1000L辽阳市 1100P盘锦市 1200T铁岭市 1300C朝阳市 1400H葫芦岛市
220000J吉林省: 0100C长春市 0200J吉林市 0300S四平市 0400L辽源市 0500T通化市 0600B白山市 0700S松原市 0800B白城市 2400Y延边朝鲜族自治州
230000H黑龙江省: 0100H哈尔滨市 0200Q齐齐哈尔市 0300J鸡西市 0400H鹤岗市 0500S双鸭山市 0600D大庆市 0700Y伊春市 0800J佳木斯市 0900Q七台河市 1000M牡丹江市 1100H黑河市 1200S绥化市 2700D大兴安岭地区
310000S上海市
320000J江苏省: 0100N南京市 0200W无锡市 0300X徐州市 0400C常州市 0500S苏州市 0600N南通市 0700L连云港市 0800H淮安市 0900Y盐城市 1000Y扬州市 1100Z镇江市 1200T泰州市 1300S宿迁市
330000Z浙江省: 0100H杭州市 0200N宁波市 0300W温州市 0400J嘉兴市 0500H湖州市 0600S绍兴市 0700J金华市 0800Q衢州市 0900Z舟山市 1000T台州市 1100L丽水市
340000A安徽省: 0100H合肥市 0200W芜湖市 0300B蚌埠市 0400H淮南市 0500M马鞍山市 0600H淮北市 0700T铜陵市 0800A安庆市 1000H黄山市 1100C滁州市 1200F阜阳市 1300S宿州市 1500L六安市 1600B亳州市 1700C池州市 1800X宣城市
350000F福建省: 0100F福州市 0200X厦门市 0300P莆田市 0400S三明市 0500Q泉州市 0600Z漳州市 0700N南平市 0800L龙岩市 0900N宁德市
360000J江西省: 0100N南昌市 0200J景德镇市 0300P萍乡市 0400J九江市 0500X新余市 0600Y鹰潭市 0700G赣州市 0800J吉安市 0900Y宜春市 1000F抚州市 1100S上饶市
370000S山东省: 0100J济南市 0200Q青岛市 0300Z淄博市 0400Z枣庄市 0500D东营市 0600Y烟台市 0700W潍坊市 0800J济宁市 0900T泰安市 1000W威海市 1100R日照市 1300L临沂市 1400D德州市 1500L聊城市 1600B滨州市 1700H菏泽市
410000H河南省: 0100Z郑州市 0200K开封市 0300L洛阳市 0400P平顶山市 0500A安阳市 0600H鹤壁市 0700X新乡市 0800J焦作市 0900P濮阳市 1000X许昌市 1100L漯河市 1200S三门峡市 1300N南阳市 1400S商丘市 1500X信阳市 1600Z周口市 1700Z驻马店市 9001J济源市
420000H湖北省: 0100W武汉市 0200H黄石市 0300S十堰市 0500Y宜昌市 0600X襄阳市 0700E鄂州市 0800J荆门市 0900X孝感市 1000J荆州市 1100H黄冈市 1200X咸宁市 1300S随州市 2800E恩施土家族苗族自治州 9004X仙桃市 9005Q潜江市 9006T天门市 9021S神农架林区
430000H湖南省: 0100C长沙市 0200Z株洲市 0300X湘潭市 0400H衡阳市 0500S邵阳市 0600Y岳阳市 0700C常德市 0800Z张家界市 0900Y益阳市 1000C郴州市 1100Y永州市 1200H怀化市 1300L娄底市 3100X湘西土家族苗族自治州
440000G广东省: 0100G广州市 0200S韶关市 0300S深圳市 0400Z珠海市 0500S汕头市 0600F佛山市 0700J江门市 0800Z湛江市 0900M茂名市 1200Z肇庆市 1300H惠州市 1400M梅州市 1500S汕尾市 1600H河源市 1700Y阳江市 1800Q清远市 1900D东莞市 2000Z中山市 5100C潮州市 5200J揭阳市 5300Y云浮市
450000G广西壮族自治区: 0100N南宁市 0200L柳州市 0300G桂林市 0400W梧州市 0500B北海市 0600F防城港市 0700Q钦州市 0800G贵港市 0900Y玉林市 1000B百色市 1100H贺州市 1200H河池市 1300L来宾市 1400C崇左市
460000H海南省: 0100H海口市 0200S三亚市 0300S三沙市 0400D儋州市 9001W五指山市 9002Q琼海市 9005W文昌市 9006W万宁市 9007D东方市 9021D定安县 9022T屯昌县 9023C澄迈县 9024L临高县 9025B白沙黎族自治县 9026C昌江黎族自治县 9027L乐东黎族自治县 9028L陵水黎族自治县 9029B保亭黎族苗族自治县 9030Q琼中黎族苗族自治县
500000C重庆市
510000S四川省: 0100C成都市 0300Z自贡市 0400P攀枝花市 0500L泸州市 0600D德阳市 0700M绵阳市 0800G广元市 0900S遂宁市 1000N内江市 1100L乐山市 1300N南充市 1400M眉山市 1500Y宜宾市 1600G广安市 1700D达州市 1800Y雅安市 1900B巴中市 2000Z资阳市 3200A阿坝藏族羌族自治州 3300G甘孜藏族自治州 3400L凉山彝族自治州
520000G贵州省: 0100G贵阳市 0200L六盘水市 0300Z遵义市 0400A安顺市 0500B毕节市 0600T铜仁市 2300Q黔西南布依族苗族自治州 2600Q黔东南苗族侗族自治州 2700Q黔南布依族苗族自治州
530000Y云南省: 0100K昆明市 0300Q曲靖市 0400Y玉溪市 0500B保山市 0600Z昭通市 0700L丽江市 0800P普洱市 0900L临沧市 2300C楚雄彝族自治州 2500H红河哈尼族彝族自治州 2600W文山壮族苗族自治州 2800X西双版纳傣族自治州 2900D大理白族自治州 3100D德宏傣族景颇族自治州 3300N怒江傈僳族自治州 3400D迪庆藏族自治州
540000X西藏自治区: 0100L拉萨市 0200R日喀则市 0300C昌都市 0400L林芝市 0500S山南市 0600N那曲市 2500A阿里地区
610000S陕西省: 0100X西安市 0200T铜川市 0300B宝鸡市 0400X咸阳市 0500W渭南市 0600Y延安市 0700H汉中市 0800Y榆林市 0900A安康市 1000S商洛市
620000G甘肃省: 0100L兰州市 0200J嘉峪关市 0300J金昌市 0400B白银市 0500T天水市 0600W武威市 0700Z张掖市 0800P平凉市 0900J酒泉市 1000Q庆阳市 1100D定西市 1200L陇南市 2900L临夏回族自治州 3000G甘南藏族自治州
630000Q青海省: 0100X西宁市 0200H海东市 2200H海北藏族自治州 2300H黄南藏族自治州 2500H海南藏族自治州 2600G果洛藏族自治州 2700Y玉树藏族自治州 2800H海西蒙古族藏族自治州
640000N宁夏回族自治区: 0100Y银川市 0200S石嘴山市 0300W吴忠市 0400G固原市 0500Z中卫市
650000X新疆维吾尔自治区: 0100W乌鲁木齐市 0200K克拉玛依市 0400T吐鲁番市 0500H哈密市 2300C昌吉回族自治州 2700B博尔塔拉蒙古自治州 2800B巴音郭楞蒙古自治州 2900A阿克苏地区 3000K克孜勒苏柯尔克孜自治州 3100K喀什地区 3200H和田地区 4000Y伊犁哈萨克自治州 4200T塔城地区 4300A阿勒泰地区 9001S石河子市 9002A阿拉尔市 9003T图木舒克市 9004W五家渠市 9005B北屯市 9006T铁门关市 9007S双河市 9008K可克达拉市 9009K昆玉市 9010H胡杨河市 9011X新星市 9012B白杨市
710000T台湾省: 0100T台北市 0200G高雄市 0300T台南市 0400T台中市 0500J金门县 0600N南投县 0700J基隆市 0800X新竹市 0900J嘉义市 1100X新北市 1200Y宜兰县 1300X新竹县 1400T桃园市 1500M苗栗县 1700Z彰化县 1900J嘉义县 2100Y云林县 2400P屏东县 2500T台东县 2600H花莲县 2700P澎湖县 2800L连江县
810000X香港特别行政区
820000A澳门特别行政区
`

/** Districts of some cities, written alike below the city's code; the other cities have none here. */
const districtSource = `
320100: 02X玄武区 04Q秦淮区 05J建邺区 06G鼓楼区 11P浦口区 13Q栖霞区 14Y雨花台区 15J江宁区 16L六合区 17L溧水区 18G高淳区
330100: 02S上城区 05G拱墅区 06X西湖区 08B滨江区 09X萧山区 10Y余杭区 11F富阳区 12L临安区 13L临平区 14Q钱塘区 22T桐庐县 27C淳安县 82J建德市
440100: 03L荔湾区 04Y越秀区 05H海珠区 06T天河区 11B白云区 12H黄埔区 13P番禺区 14H花都区 15N南沙区 17C从化区 18Z增城区
440300: 03L罗湖区 04F福田区 05N南山区 06B宝安区 07L龙岗区 08Y盐田区 09L龙华区 10P坪山区 11G光明区
510100: 04J锦江区 05Q青羊区 06J金牛区 07W武侯区 08C成华区 12L龙泉驿区 13Q青白江区 14X新都区 15W温江区 16S双流区 17P郫都区
540100: 02C城关区 03D堆龙德庆区 04D达孜区 21L林周县 22D当雄县 23N尼木县 24Q曲水县 27M墨竹工卡县
`

/** Provinces by the codes of `SevenGeographicalRegions`. */
const groups: [name: string, provinces: string][] = [
  ['华北地区', '11 12 13 14 15'],
  ['东北地区', '21 22 23'],
  ['华东地区', '31 32 33 34 35 36 37 71'],
  ['华中地区', '41 42 43'],
  ['华南地区', '44 45 46 81 82'],
  ['西南地区', '50 51 52 53 54'],
  ['西北地区', '61 62 63 64 65'],
]

const region = (code: string, nameCn: string, name: string, parent?: Region): Region => ({
  id: Number(code),
  code,
  name,
  nameCn,
  parentCode: parent?.code ?? code,
  fullPath: parent ? `${parent.fullPath}/${name}` : name,
})

const lines = (text: string) => text.trim().split('\n')

const districts = new Map(lines(districtSource).map((line) => line.split(': ') as [string, string]))

/** The regions of a line: the end of the code, the initial, the name. */
const below = (parent: Region, list: string, codeStart: string) =>
  list.split(' ').map((one) => {
    const at = one.search(/[A-Z]/)
    return region(codeStart + one.slice(0, at), one.charAt(at), one.slice(at + 1), parent)
  })

function withDistricts(city: Region): Region {
  const list = districts.get(city.code)
  return list ? { ...city, childRegions: below(city, list, city.code.slice(0, 4)) } : city
}

export const regions: Region[] = lines(source).map((line) => {
  const [head = '', cities = ''] = line.split(': ')
  const province = region(head.slice(0, 6), head.charAt(6), head.slice(7))
  if (!cities) return province
  return { ...province, childRegions: below(province, cities, province.code.slice(0, 2)).map(withDistricts) }
})

export const regionGroups = groups.map(([name, provinces], code) => ({
  code,
  name,
  regionDto: regions
    .filter((province) => provinces.includes(province.code.slice(0, 2)))
    .map(({ childRegions: _cities, ...province }) => province),
}))
