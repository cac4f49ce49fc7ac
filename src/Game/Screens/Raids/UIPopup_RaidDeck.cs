/*
 * Shows a player's raid teams as a scrolling list, one row per team. Initialize only keeps the
 * response, and OnOpened passes its teams to the scroll controller, so Initialize has to come
 * first. The controller wraps each team in a RaidDeckInfo, from which a row fills its round label
 * and its two sets of cards.
 */
namespace Zorv.Screens;

/// <summary>The teams of somebody's best room, one after the other.</summary>
public sealed class UIPopup_RaidDeck : UIBase
{
    [Bind] public RaidDeckListScrollViewController ScrollView = null!;

    private RaidGetBestTeamResponse? response;

    public void Initialize(RaidGetBestTeamResponse res) => response = res;

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        ScrollView.Show(response?.RaidTeamSettingDBs);
    }

    public override void Sample()
    {
        RaidSamples.Fill();
        Initialize(new() { RaidTeamSettingDBs = [RaidSamples.Team(1), RaidSamples.Team(2)] });
    }
}

public sealed record RaidDeckInfo(long TryNumber, bool IsFinalRound, RaidTeamSettingDB RaidTeamSettingDB);

public sealed class RaidDeckListScrollViewController : ScrollViewController<RaidDeckInfo>
{
    public void Show(List<RaidTeamSettingDB>? teams)
    {
        ClearItems();
        // The final round is the one whose TryNumber equals the number of teams: of three teams,
        // number 3 gets the mark. This rests on tries being numbered from 1 without gaps.
        AddItems(teams?.Select(team => new RaidDeckInfo(team.TryNumber, team.TryNumber == teams.Count, team)));
        ResetScroll();
    }
}

public sealed class RaidDeckListScrollViewElement : ScrollViewElement<RaidDeckInfo>
{
    [Bind] public Label round = null!;
    [Bind] public SceneObject isFinalRound = null!;
    [Bind] public UICharacterCard[] mainCards = [], supporterCards = [];

    public override void SetData(RaidDeckInfo info)
    {
        round.Text = ScreenLooks.Localize("UI_RAID_DECK_ROUND", info.TryNumber);
        isFinalRound.SetActive(info.IsFinalRound);
        ShowTeam(mainCards, info.RaidTeamSettingDB.MainCharacterDBs);
        ShowTeam(supporterCards, info.RaidTeamSettingDB.SupportCharacterDBs);
    }

    /// <summary>Each on the card of her place; a place without a card is passed over.</summary>
    internal static void ShowTeam(UICharacterCard[] cards, List<RaidCharacterDB>? team)
    {
        for (var i = 0; i < cards.Length; i++)
        {
            // SlotIndex is matched to the card's place in the array, and a UniqueId of 0 counts as
            // nobody. A null team finds no member, so its cards are all disabled.
            var (card, member) = (cards[i], team?.Find(one => one.SlotIndex == i && one.UniqueId != 0));
            card.SetDisable(member == null);
            // Set before the skip below, so that an empty place also loses a mark left by an
            // earlier team.
            Utility.SetActive(card.AssistMark, member is { IsAssist: true });
            if (member == null)
                continue;
            card.SetUI(ParcelType.Character, member.UniqueId, member.StarGrade, false, RewardTag.Default);
            card.PlayWeaponMarkDirecting(member.HasWeapon);
            card.LevelText.Text = RaidTexts.Level(member.Level);
        }
    }
}
