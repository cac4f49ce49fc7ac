namespace Zorv.Rules;

/// <summary>Names that a player may choose, as far as the client can tell.</summary>
public static class AccountService
{
    /// <summary>As the students call every teacher. All recordings say it, so it needs no voices of its own.</summary>
    public const string UsualCallname = "センセイ";

    public static bool IsValidNickname(string? nickname) => !string.IsNullOrWhiteSpace(nickname)
        && (Player.Current.Language != Language.Jp || LocalizeService.NameCheck_Japanese(nickname))
        && nickname.Length <= ConstData.CommonData.NicknameLength;

    /// <summary>Voices speak it, so it is written in katakana whatever the game's language.</summary>
    public static bool IsValidCallname(string? callname) =>
        callname is { Length: > 2 and < 11 } && LocalizeService.NameCheck_Japanese(callname) && LocalizeService.IsKatakana(callname);
}
