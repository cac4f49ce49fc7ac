using System.Globalization;

namespace Zorv.Screens;

/// <summary>What the club screens say and ask in the same words.</summary>
internal static class ClanPopups
{
    public static ClanInfoObject Clan => ZorvAccount.Instance.ClanInfoObject;

    /// <summary>A touch beside the question is a no.</summary>
    public static void Ask(string what, Action agreed, string ok = "BUTTON_OK", string cancel = "BUTTON_CANCEL") =>
        UIManager.Instance.OpenAsync<UIPopup_System>(popup =>
            popup.InitializeOkCancelWithKey($"Popup_Clan_Title_{what}", $"Popup_Clan_Dialogue_{what}", ok, cancel, agreed, null));

    public static void Tell(string key, Action? read = null) =>
        UIManager.Instance.OpenAsync<UIPopup_System>(popup => popup.InitializeWithKey(key, read));

    /// <summary>After a player has left a club, the next one has to wait. She is told so.</summary>
    public static bool IsCoolingOff()
    {
        var left = Clan.MyClanMemberInfoDB?.SocialGradeUpdateTime ?? default;
        if (ServerClock.Now - left >= TimeSpan.FromHours(ConstData.CommonData.JoinOrCreateClanCoolTimeFromHour))
            return false;
        Tell("ClanRejoinCoolOff");
        return true;
    }

    public static string AccessRecord(int days) => days < 1 ? ScreenLooks.Localize("UI_Clan_Common_ClanAccessRecord_Today")
        : ScreenLooks.Localize("UI_Clan_Common_ClanAccessRecord_Ago", days);

    public static string MemberCount(long count)
    {
        var most = ConstData.CommonData.ClanMaxMember;
        return string.Create(CultureInfo.InvariantCulture, $"{Math.Min(count, most)} / {most}");
    }

    public static void ShowJoinOption(Label label, ClanJoinOption option)
    {
        if (option is ClanJoinOption.Free or ClanJoinOption.Permission)
            label.Text = ScreenLooks.Localize($"UI_Clan_Common_JoinOption_{option}");
    }

    /// <summary>Names, notices and chat lines are written by other people.</summary>
    public static void ShowWritten(Label label, string? text)
    {
        label.HasMarkup = false;
        label.Text = text ?? "";
    }

    /// <summary>A student that this client doesn't know leaves the picture empty.</summary>
    public static void ShowPortrait(Picture picture, long characterId) =>
        UIService.SetCharacterParcelTexture(picture, DataManager.Get<CharacterData>() is CharacterData characters
            && characters.TryGetCharacterData(characterId, out var row) ? row.TextureDir : "", false);

    /// <summary>One tag for each grade, the president's first.</summary>
    public static void ShowGrade(SceneObject[] tags, ClanSocialGrade grade)
    {
        for (var i = 0; i < tags.Length; i++)
            tags[i].SetActive(i == (int)grade - 1);
    }
}
