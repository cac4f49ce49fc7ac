namespace Zorv.Accounts;

/// <summary>One character: the server's record of it together with its rows.</summary>
public class CharacterObject(CharacterDB db) : AssetObjectBase
{
    private Dictionary<SkillSlot, int>? skillLevels;
    private Character? character;

    public CharacterDB DB { get; } = db;

    public CharacterExcel CharacterExcel { get; } = DataManager.Get<CharacterData>()?.GetCharacterData(db.UniqueId) ?? default;

    public override long ServerId => DB.ServerId;

    public override long UniqueId => DB.UniqueId;

    public override string Name => Localized(ParcelType.Character);

    public int Level => DB.Level;

    public int StarGrade => DB.StarGrade;

    public int FavorRank => DB.FavorRank;

    public bool IsFavorite => DB.IsFavorite;

    /// <summary>The player's own level is the limit.</summary>
    public bool CanLevelUp() => Level < ZorvAccount.Instance.AccountInfo.Level;

    public bool CanTranscendence() => StarGrade < 5;

    // Of its row; a character without one has none of it.

    private T Of<T>(Func<CharacterExcel, T> read) where T : struct => CharacterExcel.IsEmpty ? default : read(CharacterExcel);

    public Rarity Rarity => Of(static row => row.Rarity);

    public School School => Of(static row => row.School);

    public SquadType SquadType => Of(static row => row.SquadType);

    public TacticRole TacticRole => Of(static row => row.TacticRole);

    public TacticRange TacticRange => Of(static row => row.TacticRange);

    public BulletType BulletType => Of(static row => row.BulletType);

    public ArmorType ArmorType => Of(static row => row.ArmorType);

    public WeaponType WeaponType => Of(static row => row.WeaponType);

    public string CollectionTexturePath => CharacterExcel.IsEmpty ? "" : CharacterExcel.CollectionTexturePath ?? "";

    // What it wears lies under its own server id.

    private WeaponDB? Weapon => ZorvAccount.Instance.WeaponListInfo.Find(ServerId)?.DB;

    private GearDB? Gear => ZorvAccount.Instance.GearListInfo.Find(ServerId)?.DB;

    public int WeaponStarGrade => Weapon?.StarGrade ?? 0;

    /// <summary>A level for every slot in which this character has a skill.</summary>
    public Dictionary<SkillSlot, int> SkillLevelDictionary => skillLevels ??= HeroSettingFactory.Create(DB, null, null, Weapon, Gear).SkillLevelTable ?? [];

    public HeroSetting ToBattleSetting()
    {
        var account = ZorvAccount.Instance;
        var worn = DB.EquipmentServerIds.Select(id => account.EquipmentInventory.Find(id)?.DB).OfType<EquipmentDB>();
        var favor = ServerId == 0 ? [] : CharacterDBService.BuildFavorRankInfo(account.CharacterInventory.All.Select(static owned => owned.DB), DB);
        var setting = HeroSettingFactory.Create(DB, worn, favor, Weapon, Gear);
        (setting.LineIndex, setting.FavorRank) = (0, ServerId == 0 ? 0 : FavorRank);
        return setting;
    }

    /// <summary>With all that raises it: equipment, weapon, gear and favour.</summary>
    public long CurrentStatValue(StatType stat) => (character ??= EntityFactory.CreateCharacterForUI(ToBattleSetting())).CurrentStat[stat];

    // Birthdays go by the device's calendar.

    public bool BirthDayIsToday { get; private set; }

    public bool BirthDayIsComming { get; private set; }

    public int BirthDayCountdown { get; private set; }

    public bool BirthDayIsTodayOrCommig => BirthDayIsToday || BirthDayIsComming;

    /// <summary>Whoever reads the flags asks for them anew: nothing else notices midnight.</summary>
    public void SetBirthDay()
    {
        if (!FlatDataService.ConvertToMonthAndDay(DataManager.Get<CharacterData>()?.CharacterProfile(UniqueId)?.BirthDay, out var month, out var day) || month is < 1 or > 12 || day < 1)
            return;
        var today = DateTime.Today;
        // Who was born on the last day of a leap February has a birthday every year.
        var birthday = new DateTime(today.Year, month, Math.Min(day, DateTime.DaysInMonth(today.Year, month)));
        BirthDayCountdown = (birthday - today).Days;
        (BirthDayIsToday, BirthDayIsComming) = (BirthDayCountdown == 0, BirthDayCountdown > 0 && BirthDayCountdown <= ConstData.CommonData.BirthDayDDay);
    }
}

/// <summary>A support unit, which the server keeps like a character.</summary>
public class TSSObject(CharacterDB db) : CharacterObject(db)
{
    public override string Name => Localized(ParcelType.TSS);
}
