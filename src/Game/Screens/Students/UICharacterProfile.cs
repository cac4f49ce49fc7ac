namespace Zorv.Ui;

/// <summary>Who a student is: names, school, birthday, what she likes.</summary>
public sealed class UICharacterProfile : Behaviour
{
    [Bind(Optional = true)] public ScrollView? scrollView;
    [Bind(Optional = true)] public Picture? StudentTexture, SchoolIconTexture;
    [Bind(Optional = true)] public Label? School, Grade, FamilyName, FamilyNameRuby, PersonalName, PersonalNameRuby, Circles, Age, Birth, Height, Hobby, Design, Illust, VoiceActor, StatusMessage;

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
        Set(School, UIService.GetSchoolName(row.School));
        Set(Grade, characters.GetCharacterSchoolYearString(uniqueId));
        if (Grade != null && Grade.Transform.Parent is { } line)
            line.SceneObject.SetActive(Grade.Text != "");
        Set(FamilyName, characters.GetCharacterFamilyNameString(uniqueId));
        Set(FamilyNameRuby, characters.GetCharacterFamilyNameRubyString(uniqueId));
        Set(PersonalName, characters.GetCharacterPersonalNameString(uniqueId));
        Set(PersonalNameRuby, characters.GetCharacterPersonalNameRubyString(uniqueId));
        Set(Circles, UIService.GetClubName(row.Club));
        Set(Age, characters.GetCharacterAgeString(uniqueId));
        Set(Birth, characters.GetCharacterBirthDayString(uniqueId));
        Set(Height, characters.GetCharacterHeightString(uniqueId));
        Set(Hobby, characters.GetCharacterHobbyString(uniqueId));
        if (Hobby != null)
            Hobby.LineSpacing = LineGap(fromPopup);
        Set(StatusMessage, characters.GetCharacterIntroductionString(uniqueId));
        Set(Design, characters.GetCharacterDesignNameString(uniqueId));
        Set(Illust, characters.GetCharacterIllustNameString(uniqueId));
        Set(VoiceActor, characters.GetCharacterVoiceString(uniqueId));

        static void Set(Label? label, string text)
        {
            if (label != null)
                label.Text = text;
        }
    }

    private static float LineGap(bool fromPopup)
    {
        var (common, isJp) = (ConstData.CommonData, GameSetting.Language == Language.Jp);
        return fromPopup ? isJp ? common.CharProfilePopupRowIntervalJp : common.CharProfilePopupRowIntervalKr : isJp ? common.CharProfileRowIntervalJp : common.CharProfileRowIntervalKr;
    }
}

public sealed class UIPopupCharacterProfile : UIBase
{
    [Bind] public UICharacterProfile profile = null!;

    public void Initialized(long uniqueId) => profile.SetDataProfile(uniqueId, true);

    public override void Sample() => Initialized(SampleAccount.Fill().CharacterInventory.All.First().UniqueId);
}
