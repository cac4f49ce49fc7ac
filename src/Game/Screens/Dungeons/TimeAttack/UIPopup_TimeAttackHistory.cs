/*
 * Lists the player's race rooms with the battles fought in each. On opening, the popup takes the
 * reward history from the account's race state and gives it to a scrolling list, whose rows are
 * filled through SetData. A row passes its battles on to a fixed set of battle units, which fill
 * the character cards. Slots without a battle or a fighter receive null and hide what they cannot
 * show.
 */
namespace Zorv.Screens;

/// <summary>What the player has run today: each room, and each time that it was repeated.</summary>
public sealed class UIPopup_TimeAttackHistory : UIBase
{
    [Bind] public UITimeAttackHistory_RoomList HistoryList = null!;

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        // Rows of an earlier opening are removed first, or the history would be added after them.
        HistoryList.ClearItems();
        HistoryList.AddItems(ZorvAccount.Instance.TimeAttackObject.GetRewardHistory());
        HistoryList.ResetScroll();
    }

    public override void Sample()
    {
        SampleAccount.Fill();
        TimeAttackSamples.FillRooms(true);
    }
}

public sealed class UITimeAttackHistory_RoomList : ScrollViewController<TimeAttackDungeonRewardHistoryDB>;

public sealed class UITimeAttackHistory_RoomUnit : ScrollViewElement<TimeAttackDungeonRewardHistoryDB>
{
    [Bind] public Sprite TicketIcon = null!;
    [Bind] public Label RoomOrderLabel = null!, TotalScoreLabel = null!;
    [Bind] public SceneObject IsSweep = null!;
    [Bind] public UITimeAttackHistory_BattleUnit[] BattleHistories = [];

    public override void SetData(TimeAttackDungeonRewardHistoryDB item)
    {
        var room = item.RoomDB!;
        UIService.SetCurrencySprite(TicketIcon, CurrencyTypes.TimeAttackDungeonTicket);
        TotalScoreLabel.Text = ScreenLooks.Localize("TimeAttackDungeon_PlayRecord_TotalPoint", TimeAttackTexts.Points(room.TotalPointSum));
        // myIndex counts from zero, so the first row reads as room 1.
        RoomOrderLabel.Text = ScreenLooks.Localize("TimeAttackDungeon_PlayRecord_Info", myIndex + 1,
            ScreenLooks.Localize(room.IsOpened ? "TimeAttackDungeon_PlayRecord_OnGoing" : "TimeAttackDungeon_PlayRecord_Clear"));
        // The sweep sign belongs to the history entry and not to the room, so one room can stand
        // in a fought row and in repeated ones.
        IsSweep.SetActive(item.IsSweep);
        // With three units and two battles, the third unit gets null. A room without a battle list
        // gives null to each unit.
        for (var i = 0; i < BattleHistories.Length; i++)
            BattleHistories[i].SetData(room.BattleHistoryDBs?.ElementAtOrDefault(i), room.IsRewardReceived);
    }
}

/// <summary>A battle of a room with its fighters.</summary>
public sealed class UITimeAttackHistory_BattleUnit : Behaviour
{
    [Bind] public Label ScoreLabel = null!;
    [Bind] public SceneObject PlayedDisplay = null!, LostDisplay = null!, NotPlayedDisplay = null!;
    [Bind] public UICharacterCard[] MainCharacters = [], SupportCharacters = [];

    public void SetData(TimeAttackDungeonBattleHistoryDB? history, bool isRewardReceived)
    {
        ScoreLabel.Text = history == null ? "" : TimeAttackTexts.Points(history.TotalPoint);
        // A defeat shows both the played and the lost sign. A missing battle shows neither, and
        // the sign for not played appears only once the room's reward was received.
        PlayedDisplay.SetActive(history != null);
        LostDisplay.SetActive(history is { IsWon: false });
        // A room that is still open may yet see this battle.
        NotPlayedDisplay.SetActive(history == null && isRewardReceived);
        SetCharacterCards(MainCharacters, history?.MainCharacterDBs);
        SetCharacterCards(SupportCharacters, history?.SupportCharacterDBs);
    }

    private static void SetCharacterCards(UICharacterCard[] cards, List<TimeAttackDungeonCharacterDB>? characters)
    {
        // A missing list hides every card, and fighters beyond the last card are left out.
        for (var i = 0; i < cards.Length; i++)
        {
            var character = characters?.ElementAtOrDefault(i);
            cards[i].SceneObject.SetActive(character != null);
            if (character == null)
                continue;
            Utility.SetActive(cards[i].AssistMark, character.IsAssist);
            cards[i].SetUI(ParcelType.Character, character.UniqueId, character.StarGrade, false, RewardTag.Default);
            cards[i].PlayWeaponMarkDirecting(character.HasWeapon);
            cards[i].LevelText.Text = ScreenLooks.Localize("UI_Common_Level", character.Level);
        }
    }
}
