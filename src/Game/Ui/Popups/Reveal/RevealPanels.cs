/*
 * Fills the text panels around a revealed entry: the name plate at the bottom and the school
 * details at the right. The caller passes the table row, and for the bottom panels whether the
 * entry is new; a panel switches itself on before it writes. The name plates exist once for each
 * of R, SR and SSR, and RarityPlates decides which of them is visible.
 */
namespace Zorv.Ui;

/// <summary>The name below a student, with her first words.</summary>
public sealed class UIRewardConfirmBottomCharacterInfo : Behaviour
{
    [Bind] public SceneObject speech = null!, New = null!;
    [Bind] public Label dialogLabel = null!;
    [Bind] public SceneObject rRightInfo = null!, srRightInfo = null!, ssrRightInfo = null!;
    [Bind]
    public Label rNameLabel = null!, srNameLabel = null!, ssrNameLabel = null!, rVoiceNameLabel = null!, srVoiceNameLabel = null!,
        ssrVoiceNameLabel = null!;

    public void ShowSpeech(bool active) => speech.SetActive(active);

    public void SetCharacterInfo(CharacterExcel row, bool newCharacter)
    {
        var voice = DataManager.Need<CharacterData>().GetCharacterVoiceString(row.Id);
        // The prefix is added only to a voice string that isn't empty, so that it doesn't stand
        // there alone.
        if (voice != "")
            voice = "CV. " + voice;
        SceneObject.SetActive(true);
        New.SetActive(newCharacter);
        // Without dialog data or a greeting the speech is emptied, so the previous character's
        // words don't stay. Korean has its own text, and other languages get the Japanese one.
        var line = DataManager.Get<CharacterDialogData>()?.PickGreeting(row.Id, newCharacter);
        dialogLabel.Text = line == null ? "" : GameSetting.Language == Language.Kr ? line.LocalizeKR : line.LocalizeJP;
        // Picks the labels on the plate that RarityPlates turns on below. The two choices must
        // agree, or the name is written on a hidden plate. N has no plate of its own and uses the
        // one for R.
        var (name, actor) = row.Rarity switch
        {
            Rarity.SSR => (ssrNameLabel, ssrVoiceNameLabel),
            Rarity.SR => (srNameLabel, srVoiceNameLabel),
            _ => (rNameLabel, rVoiceNameLabel)
        };
        RarityPlates.Show(row.Rarity, rRightInfo, srRightInfo, ssrRightInfo);
        name.Text = DataManager.Need<LocalizeEtcData>().GetName(ParcelType.Character, row.Id);
        actor.Text = voice;
    }
}

internal static class RarityPlates
{
    /// <summary>
    /// Sets all three plates on each call, so one left from the previous entry goes off. SR, for
    /// example, gives off, on, off.
    /// </summary>
    public static void Show(Rarity rarity, SceneObject r, SceneObject sr, SceneObject ssr)
    {
        r.SetActive(rarity is Rarity.R or Rarity.N);
        sr.SetActive(rarity == Rarity.SR);
        ssr.SetActive(rarity == Rarity.SSR);
    }
}

/// <summary>The same for a vehicle or a piece of equipment.</summary>
public sealed class UIRewardConfirmBottomOtherInfo : Behaviour
{
    [Bind] public SceneObject New = null!, rRightInfo = null!, srRightInfo = null!, ssrRightInfo = null!;
    [Bind] public Label rNameLabel = null!, srNameLabel = null!, ssrNameLabel = null!;

    public void SetInfoTSS(CharacterExcel row, bool newTSS)
    {
        SceneObject.SetActive(true);
        New.SetActive(newTSS);
        SetRarity(ParcelType.TSS, row.Rarity, row.Id);
    }

    public void SetInfoEquipment(EquipmentExcel row, bool newEquipment)
    {
        SceneObject.SetActive(true);
        New.SetActive(newEquipment);
        SetRarity(ParcelType.Equipment, row.Rarity, row.Id);
    }

    /// <summary>
    /// The label follows the same rule as the plate, with N falling to the R label. The parcel type
    /// decides under which kind the name is looked up.
    /// </summary>
    private void SetRarity(ParcelType type, Rarity rarity, long id)
    {
        RarityPlates.Show(rarity, rRightInfo, srRightInfo, ssrRightInfo);
        (rarity switch { Rarity.SSR => ssrNameLabel, Rarity.SR => srNameLabel, _ => rNameLabel }).Text = DataManager.Need<LocalizeEtcData>()
            .GetName(type, id);
    }
}

/// <summary>Where she comes from and what she does.</summary>
public sealed class UIRewardConfirmRightInfoCharacter : Behaviour
{
    [Bind] public Picture schoolLogo = null!;
    [Bind] public Label schoolName = null!, schoolEnName = null!, clubName = null!, weaponName = null!, brithday = null!;
    [Bind] public SceneObject squadTypeMain = null!, squadTypeSupport = null!;

    public void SetCharacterInfo(CharacterExcel row)
    {
        SceneObject.SetActive(true);
        squadTypeMain.SetActive(row.SquadType == SquadType.Main);
        // Support is shown for whatever isn't Main, so exactly one of the two marks is on.
        squadTypeSupport.SetActive(row.SquadType != SquadType.Main);
        UIService.LoadSchoolIcon(row.School, schoolLogo);
        schoolName.Text = UIService.GetSchoolName(row.School);
        schoolEnName.Text = UIService.GetSchoolEnName(row.School);
        clubName.Text = UIService.GetClubName(row.Club);
        // The enum member's name itself is the text; it isn't localized here.
        weaponName.Text = $"{row.WeaponType}";
        brithday.Text = DataManager.Need<CharacterData>().GetCharacterBirthDayString(row.Id);
    }
}

public sealed class UIRewardConfirmRightInfoTSS : Behaviour
{
    [Bind] public Picture schoolLogo = null!;
    [Bind] public Label schoolName = null!, schoolEnName = null!;

    public void SetInfoTSS(CharacterExcel row)
    {
        SceneObject.SetActive(true);
        UIService.LoadSchoolIcon(row.School, schoolLogo);
        schoolName.Text = UIService.GetSchoolName(row.School);
        schoolEnName.Text = UIService.GetSchoolEnName(row.School);
    }
}
