/*
 * Fills a student's profile sheet from the tables by unique id, so the account need not own her.
 * SetDataProfile writes every widget in one pass, and an unknown id leaves the sheet unchanged.
 * The popup at the end only wraps the sheet and passes true, which selects the popup's line
 * spacing. Enabling the sheet scrolls it back to its start, independently of the data.
 */
namespace Zorv.Screens;

/// <summary>A student's profile: names, school, birthday, what she likes.</summary>
public sealed class UICharacterProfile : Behaviour
{
    [Bind(Optional = true)] public ScrollView? scrollView;
    [Bind(Optional = true)] public Picture? StudentTexture, SchoolIconTexture;
    [Bind(Optional = true)]
    public Label? School, Grade, FamilyName, FamilyNameRuby, PersonalName, PersonalNameRuby, Circles, Age, Birth,
        Height, Hobby, Design, Illust, VoiceActor, StatusMessage;

    protected override void OnEnable()
    {
        if (scrollView != null)
            scrollView.ResetPosition();
    }

    public void SetDataProfile(long uniqueId, bool fromPopup)
    {
        var characters = DataManager.Need<CharacterData>();
        if (!characters.TryGetCharacterData(uniqueId, out var row))
            return;
        UIService.SetCharacterCollectionTexture(StudentTexture, row.CollectionTexturePath);
        UIService.LoadSchoolIcon(row.School, SchoolIconTexture);
        Utility.SetText(School, UIService.GetSchoolName(row.School));
        Utility.SetText(Grade, characters.GetCharacterSchoolYearString(uniqueId));
        // The label's parent is the whole line, caption included, and goes when there is no school
        // year. The text is read back from the label, so this must follow the fill of Grade.
        if (Grade != null && Grade.Transform.Parent is Transform line)
            line.SceneObject.SetActive(Grade.Text != "");
        Utility.SetText(FamilyName, characters.GetCharacterFamilyNameString(uniqueId));
        Utility.SetText(FamilyNameRuby, characters.GetCharacterFamilyNameRubyString(uniqueId));
        Utility.SetText(PersonalName, characters.GetCharacterPersonalNameString(uniqueId));
        Utility.SetText(PersonalNameRuby, characters.GetCharacterPersonalNameRubyString(uniqueId));
        Utility.SetText(Circles, UIService.GetClubName(row.Club));
        Utility.SetText(Age, characters.GetCharacterAgeString(uniqueId));
        Utility.SetText(Birth, characters.GetCharacterBirthDayString(uniqueId));
        Utility.SetText(Height, characters.GetCharacterHeightString(uniqueId));
        Utility.SetText(Hobby, characters.GetCharacterHobbyString(uniqueId));
        // The line spacing is set only for this label and depends on where the sheet is shown.
        if (Hobby != null)
            Hobby.LineSpacing = LineGap(fromPopup);
        Utility.SetText(StatusMessage, characters.GetCharacterIntroductionString(uniqueId));
        Utility.SetText(Design, characters.GetCharacterDesignNameString(uniqueId));
        Utility.SetText(Illust, characters.GetCharacterIllustNameString(uniqueId));
        Utility.SetText(VoiceActor, characters.GetCharacterVoiceString(uniqueId));
    }

    /// <summary>
    /// Chooses among four constants by place and language. Every language other than Jp takes the
    /// Kr value.
    /// </summary>
    private static float LineGap(bool fromPopup)
    {
        var (common, isJp) = (ConstData.CommonData, GameSetting.Language == Language.Jp);
        return fromPopup ? isJp ? common.CharProfilePopupRowIntervalJp : common.CharProfilePopupRowIntervalKr
            : isJp ? common.CharProfileRowIntervalJp : common.CharProfileRowIntervalKr;
    }
}

public sealed class UIPopupCharacterProfile : UIBase
{
    [Bind] public UICharacterProfile profile = null!;

    /// <summary>
    /// Must be called after opening, since the popup shows no student by itself.
    /// </summary>
    public void Initialized(long uniqueId) => profile.SetDataProfile(uniqueId, true);

    public override void Sample() => Initialized(SampleAccount.Fill().CharacterInventory.All.First().UniqueId);
}
