/*
 * Draws the player's card from the account and a clone of the stored card, with the student as an
 * animated portrait that loads in the background. SetMyIdCard may be called at any time: it fills
 * the texts, ranks and background anew but reloads the portrait only when the student has changed.
 * Disabling the card drops the portrait, and enabling it draws everything again. RankLooks turns
 * missing ranks into their neutral form.
 */
using System.Globalization;

namespace Zorv.Screens;

/// <summary>A card: a place, a student in it, and what the player tells of herself. What she hides is a dash.</summary>
public sealed class UIIdCardObject : Behaviour
{
    private const string Hidden = "-";

    [Bind] public SceneObject spinePos = null!;
    [Bind] public Label studentName = null!, userName = null!, level = null!, friendCode = null!, comment = null!;
    [Bind(Optional = true)] public Picture? raidRankingIcon, arenaRankingIcon;
    [Bind(Optional = true)] public Label? raidRankingLabel, arenaRankingLabel;
    [Bind] public Picture background = null!;

    private PortraitSpineCharacter? spineCharacter;
    /// <summary>
    /// 0 while no student is shown or being loaded.
    /// </summary>
    private long shownCharacter;

    /// <summary>A student that was asked for earlier comes too late.</summary>
    private int asked;

    protected override void OnEnable() => SetMyIdCard();

    /// <summary>Other screens may have changed her while the card was hidden.</summary>
    protected override void OnDisable() => ClearCharacter();

    public void SetMyIdCard()
    {
        // A portrait is not loaded for a card that nobody sees, as OnEnable calls this again. The
        // check on the table also covers ShowCharacter, which needs it.
        if (!ActiveAndEnabled || DataManager.Get<CharacterData>() == null)
            return;
        var (account, card) = (ZorvAccount.Instance, ZorvAccount.Instance.FriendInfoObject.MyIdCardClone);
        ShowCharacter(card.RepresentCharacterUniqueId);
        // What players write is no markup.
        userName.HasMarkup = comment.HasMarkup = false;
        userName.Text = account.AccountInfo.Nickname;
        comment.Text = card.Comment ?? "";
        level.Text = ScreenLooks.Localize("Parcel_Lv_Text")
            + (card.ShowAccountLevel ? account.AccountInfo.Level.ToString(CultureInfo.InvariantCulture) : Hidden);
        // The pattern also fails on a null code, so a missing code looks the same as a hidden one.
        friendCode.Text = card is { ShowFriendCode: true, FriendCode.Length: > 0 } ? card.FriendCode : Hidden;
        // A hidden rank is passed as null and so looks the same as having none.
        RankLooks.ShowRaid(raidRankingIcon, raidRankingLabel, card.ShowRaidRanking ? card.RaidRanking : null, card.RaidTier);
        RankLooks.ShowArena(arenaRankingIcon, arenaRankingLabel, card.ShowArenaRanking ? account.ArenaObject.Rank : null);
        background.Load(DataManager.Get<FriendData>()?.GetBgPath(card.CardBackgroundId) ?? "", "", null);
    }

    private void ShowCharacter(long characterId)
    {
        var isKnown = DataManager.Need<CharacterData>().HasCharacterData(characterId);
        studentName.Text = isKnown ? DataManager.Get<LocalizeEtcData>()?.GetName(ParcelType.Character, characterId) ?? "" : "";
        // The name above is set on each call, but the portrait of the same student stays or goes
        // on loading.
        if (characterId == shownCharacter)
            return;
        ClearCharacter();
        if (!isKnown)
            return;
        shownCharacter = characterId;
        // Taken after ClearCharacter has raised the count. If student A is asked for at count 1
        // and B at count 2, A's portrait arrives with 1, no longer matches and is destroyed. The
        // test on this covers a card destroyed during the load.
        var mine = asked;
        UIService.LoadPortraitSpineCharacterAsync(characterId, spinePos, background, portrait =>
        {
            if (portrait == null)
                return;
            if (mine != asked || this == null)
            {
                Destroy(portrait.SceneObject);
                return;
            }
            spineCharacter = portrait;
            // Only what is within the card's frame is seen of her.
            portrait.SetExSkillShader();
            UILobbyContainer.SetLayerRecursive(portrait.Transform);
        }, true, false);
    }

    private void ClearCharacter()
    {
        // Raised even when there is no portrait yet, because one may still be loading and must not
        // appear after this.
        asked++;
        shownCharacter = 0;
        if (spineCharacter != null)
            Destroy(spineCharacter.SceneObject);
        spineCharacter = null;
    }
}

/// <summary>Ranks as cards show them. Without one, the sign of the lowest.</summary>
internal static class RankLooks
{
    public static void ShowRaid(Picture? icon, Label? label, long? rank, int? tier)
    {
        // Rank and tier count only together: a rank of 1500 without a tier is shown as tier 1 and
        // rank 0.
        var isKnown = rank != null && tier != null;
        UIService.SetRaidRankTierTexture(icon, isKnown ? tier!.Value : 1);
        UIService.SetRaidRank(label, isKnown ? rank!.Value : 0);
    }

    public static void ShowArena(Picture? icon, Label? label, long? rank)
    {
        // The largest number stands in for a missing rank, so the lookup places it behind any real
        // one.
        UIService.SetArenaRankTexture(icon, DataManager.Get<ArenaData>()?.GetArenaRankIconPath(rank ?? long.MaxValue));
        Utility.SetText(label, ScreenLooks.Localize("Arena_Lobby_UserRank", rank is null or < 1 ? "-" : rank));
    }
}
