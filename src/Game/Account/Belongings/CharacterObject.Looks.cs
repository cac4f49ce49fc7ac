/*
 * Exposes names, texture paths, combat traits and birthdays from a character's table rows. Most
 * getters go through Of, Text or Profile, which put a default or an empty string in place of a
 * missing row or table, so callers need no check of their own. The birthday flags are different:
 * they are stored, and hold only what the last call of SetBirthDay worked out.
 */
namespace Zorv.Accounts;

// What is read of a character's rows. One without a row has none of it.
public partial class CharacterObject
{
    /// <summary>
    /// The struct constraint makes the fallback a zero value and not null. For an enum that is a
    /// real value, so where the difference matters ask HasRow first.
    /// </summary>
    private T Of<T>(Func<CharacterExcel, T> read) where T : struct => CharacterExcel.IsEmpty ? default : read(CharacterExcel);

    /// <summary>
    /// Covers two gaps: no row at all, and a row whose column is null.
    /// </summary>
    private string Text(Func<CharacterExcel, string?> read) => CharacterExcel.IsEmpty ? "" : read(CharacterExcel) ?? "";

    /// <summary>
    /// Only the table is checked here, not the row; an id without a profile is left to the called
    /// method.
    /// </summary>
    private string Profile(Func<CharacterData, string> read) =>
        DataManager.Get<CharacterData>() is CharacterData characters ? read(characters) : "";

    public override string Name => LocalizedName(ParcelType.Character);

    public override string Description => LocalizedDescription(ParcelType.Character);

    public string FamilyName => Profile(characters => characters.GetCharacterFamilyNameString(UniqueId));

    public string IntroductionText => Profile(characters => characters.GetCharacterIntroductionString(UniqueId));

    public string StatusText => Profile(characters => characters.GetCharacterStatusString(UniqueId));

    public override string TypeSprite => $"Card_Tag_{WeaponType}";

    public override string TextureDir => Text(static row => row.TextureDir);

    public string CollectionTexturePath => Text(static row => row.CollectionTexturePath);

    public string EchelonTextureDir => Text(static row => row.TextureEchelon);

    public string WeaponTextureDir => Text(static row => row.WeaponImagePath);

    public uint WeaponNameLocalizeKey => Of(static row => row.WeaponLocalizeId);

    /// <summary>
    /// Also stands in for SpineCharacterNameDiorama when that column is null or empty.
    /// </summary>
    public string SpineCharacterName => Text(static row => row.SpineResourceName);

    public string SpineCharacterNameDiorama =>
        Text(static row => row.SpineResourceNameDiorama) is { Length: > 0 } name ? name : SpineCharacterName;

    public School School => Of(static row => row.School);

    public Club Club => Of(static row => row.Club);

    public SquadType SquadType => Of(static row => row.SquadType);

    public TacticRole TacticRole => Of(static row => row.TacticRole);

    public TacticRange TacticRange => Of(static row => row.TacticRange);

    public BulletType BulletType => Of(static row => row.BulletType);

    public ArmorType ArmorType => Of(static row => row.ArmorType);

    public WeaponType WeaponType => Of(static row => row.WeaponType);

    // Birthdays go by the device's calendar.

    public MonthAndDay? ProfileBirthDay =>
        FlatDataService.ConvertToMonthAndDay(DataManager.Get<CharacterData>()?.CharacterProfile(UniqueId)?.BirthDay, out var month,
            out var day) ? new(month, day) : null;

    /// <summary>
    /// False until SetBirthDay has run, and not renewed by reading it.
    /// </summary>
    public bool BirthDayIsToday { get; private set; }

    public bool BirthDayIsComming { get; private set; }

    /// <summary>Below 0 when it is over for this year.</summary>
    public int BirthDayCountdown { get; private set; }

    public bool BirthDayIsTodayOrCommig => BirthDayIsToday || BirthDayIsComming;

    /// <summary>Readers of the flags ask for them anew: nothing else notices midnight.</summary>
    public void SetBirthDay()
    {
        // Without a usable date it returns early and leaves the flags and countdown as they were.
        // The day has no upper bound here because it is cut to the month's length below.
        if (ProfileBirthDay is not { Month: >= 1 and <= 12, Day: >= 1 } birth)
            return;
        var today = DateTime.Today;
        // A birthday on the last day of a leap February comes every year.
        var birthday = new DateTime(today.Year, birth.Month, Math.Min(birth.Day, DateTime.DaysInMonth(today.Year, birth.Month)));
        // Both dates are at midnight, so the difference is whole days: on 10 March a birthday on
        // the 13th gives 3, one on the 8th gives -2.
        BirthDayCountdown = (birthday - today).Days;
        BirthDayIsToday = BirthDayCountdown == 0;
        // The day itself is left out, so the two flags are never both set. With a BirthDayDDay of
        // 3, countdowns 1 to 3 count as coming, while 0, 4 and -2 don't.
        BirthDayIsComming = BirthDayCountdown > 0 && BirthDayCountdown <= ConstData.CommonData.BirthDayDDay;
    }
}
