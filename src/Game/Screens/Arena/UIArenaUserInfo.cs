/*
 * Draws one arena player with portrait, place, team and map, and opens the popup before a fight
 * when the player is tapped. UIArenaUserInfo.SetData takes the record, decides whose cards may be
 * hidden and leaves the team and the map to UIArenaSetting. There the rank decides: each place in
 * a team has its own limit in the constants, and a player ranked at or above it has that card
 * covered. The same holds for the map, with one limit.
 */
namespace Zorv.Screens;

/// <summary>One player of the arena with the team that waits there: in the lobby, before a fight and in the ranking.</summary>
public sealed class UIArenaUserInfo : ScrollViewElement<ArenaUserDB>
{
    [Bind] public UICharacterCard characterCard = null!;
    [Bind] public Picture rankIcon = null!;
    [Bind] public Label levelLabel = null!, nameLabel = null!, rankLabel = null!;
    [Bind(Optional = true)] public ZorvButton? selectButton;
    [Bind] public UIArenaSetting arenaSetting = null!;

    /// <summary>
    /// Holds the very object that was given, which UIArena.FindOpponentIndex relies on when it
    /// compares references.
    /// </summary>
    public ArenaUserDB? ArenaUserDB { get; private set; }

    protected override void OnCreate()
    {
        base.OnCreate();
        // The button is optional, so where it isn't bound the card can't be tapped.
        selectButton?.onClick.Add(OnClickThis);
    }

    public override void SetData(ArenaUserDB user)
    {
        ArenaUserDB = user;
        ArenaTexts.ShowPortrait(characterCard, user.RepresentCharacterUniqueId);
        levelLabel.Text = ArenaTexts.Number(user.Level);
        nameLabel.Text = user.UserName ?? "";
        rankLabel.Text = ArenaTexts.Rank(user.Rank);
        // Only allows hiding; whether a card or the map is really covered depends on the rank in
        // UIArenaSetting.
        var hide = IsMyCardsHidden(user.AccountServerId);
        arenaSetting.SetCharacters(user, hide);
        arenaSetting.SetMap(user.TeamSettingDB.MapId, hide, user.Rank);
        ArenaTexts.ShowRankIcon(rankIcon, user.Rank);
    }

    /// <summary>The best players show others only a part of their teams; the player sees her own whole, except in the ranking.</summary>
    private bool IsMyCardsHidden(long serverId) =>
        controller is ArenaRankList || serverId != ZorvAccount.Instance.AccountInfo.AccountServerId;

    private void OnClickThis()
    {
        // A card that has had no data yet ignores the tap.
        if (ArenaUserDB is not ArenaUserDB opponent)
            return;
        // Switched off before the popup opens, so that the opponent isn't replaced by a new list
        // while the player looks. Without an open lobby there is nothing to pause.
        if (UIManager.Instance.GetOpened<UIArena>() is UIArena lobby)
            lobby.AutoRefresh = false;
        UIManager.Instance.OpenAsync<UIPopup_ArenaEntry>(popup => popup.Initialize(opponent));
    }
}

/// <summary>A team's members and its ground.</summary>
public sealed class UIArenaSetting : Behaviour
{
    /// <summary>Where each group begins among the places that ranks hide.</summary>
    private enum PositionType
    {
        Main = 0,
        /// <summary>
        /// Support begins at 4, after the places of the main members, so the second supporter is
        /// place 5 in the table of hiding ranks.
        /// </summary>
        Support = 4,
        TSA = 6,
    }

    [Bind] public UICharacterCard[] mainCards = [], supporterCards = [];
    [Bind(Optional = true)] public Picture? mapImage;
    [Bind(Optional = true)] public Label? mapLabel;

    /// <summary>Goes with a team that has no ground of its own.</summary>
    [Bind(Optional = true)] public SceneObject? mapFrame;

    private static ConstArenaExcel Constants => ConstData.ArenaData;

    public void SetCharacters(ArenaUserDB user, bool hideCards)
    {
        // A missing team counts as an empty one, so each card still gets drawn, as covered or as
        // disabled.
        SetCards(mainCards, user.TeamSettingDB?.MainCharacters ?? [], PositionType.Main, user.Rank, hideCards);
        SetCards(supporterCards, user.TeamSettingDB?.SupportCharacters ?? [], PositionType.Support, user.Rank, hideCards);
    }

    private static void SetCards(UICharacterCard[] cards, List<ArenaCharacterDB> members, PositionType position, long rank, bool hideCards)
    {
        // Goes by the cards, so places without a member are also handled.
        for (var i = 0; i < cards.Length; i++)
        {
            var place = (int)position + i;
            // The length is tested first, so the table is never asked for a place beyond its end.
            // A smaller rank is better: with a limit of 10, ranks 1 to 10 are covered and 11 is
            // shown. Empty places are covered as well, so the cover doesn't tell whether someone
            // stands there.
            if (hideCards && place < Constants.CharacterSlotHideRankLength && Constants.CharacterSlotHideRank(place) >= rank)
                cards[i].SetUITextureOnly(Constants.HiddenCharacterImagePath);
            else
                SetCard(cards[i], members.ElementAtOrDefault(i));
        }
    }

    private static void SetCard(UICharacterCard card, ArenaCharacterDB? member)
    {
        // An empty place may come as null or as a member with the id 0, and both disable the card.
        if (member is not { UniqueId: not 0 })
        {
            card.SetDisable(true);
            return;
        }
        card.SetUI(ParcelType.Character, member.UniqueId, member.StarGrade, false, RewardTag.Default);
        // Called for unarmed members too, with false, since the card may have shown another member
        // before.
        card.PlayWeaponMarkDirecting(member.WeaponDB != null);
        card.LevelText.Text = ArenaTexts.Level(member.Level);
    }

    public void SetMap(long mapId, bool hideFromRank, long rank)
    {
        // Without a picture there is no map to show, and the label and frame are left alone too.
        if (mapImage == null)
            return;
        var isKnown = DataManager.Need<ArenaData>().TryGetArenaMapExcel(mapId, out var map);
        Utility.SetActive(mapFrame, isKnown);
        // Hiding goes before showing, so a map that is known is still covered when the limit
        // reaches the rank. As with the cards, the limit itself is included.
        if (hideFromRank && Constants.MapSlotHideRank >= rank)
        {
            UIService.SetArenaMapTexture(mapImage, null);
            mapLabel?.Text = ScreenLooks.Localize("Arena_Map_Hidden");
        }
        else if (isKnown)
        {
            UIService.SetArenaMapTexture(mapImage, map.ImagePath);
            mapLabel?.Text = ScreenLooks.Localize(map.GroundGroupNameLocalizeKey);
        }
    }
}
