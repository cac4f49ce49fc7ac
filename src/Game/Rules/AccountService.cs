namespace Zorv.Rules;

/// Names that a player may choose, as far as the client can tell.
public static class AccountService
{
    public static bool IsValidNickname(string nickname) => nickname.Trim().Length > 0
        && (GameSetting.Language != Language.Jp || LocalizeService.NameCheck_Japanese(nickname))
        && nickname.Length <= ConstData.CommonData.NicknameLength;

    /// Voices speak it, so it is written in katakana whatever the game's language.
    public static bool IsValidCallname(string? callname) => callname is { Length: > 2 and < 11 } && LocalizeService.NameCheck_Japanese(callname) && LocalizeService.IsKatakana(callname);
}
