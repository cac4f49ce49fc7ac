/*
 * Shows one difficulty of the race and leads from it to the team formation. SetData stores the ids
 * and SetUI draws from them, looking up the difficulty in the data tables and the playable room in
 * the account's race state. Entering checks the room again and hands the formation a callback that
 * starts the battle. Where the difficulty or the room is not found, a sync with the server is
 * requested instead.
 */
namespace Zorv.Screens;

/// <summary>One difficulty: its enemies, and what makes it harder. While a room is open, a team can be sent.</summary>
public sealed class UIPopup_TimeAttackEnter : UIBase
{
    [Bind] public Label difficultyNumberLabel = null!, difficultyNameLabel = null!, recommandLevelLabel = null!, playCountLabel = null!;
    [Bind] public ZorvButton enemyInfoButton = null!;
    [Bind] public ButtonActivator enterButton = null!;
    [Bind] public Sprite groundThemeIcon = null!;
    [Bind] public UITimeAttack_GeasGrid geasGrid = null!;

    private long geasId, dungeonId;
    private TimeAttackDungeonGeasInfo? geas;

    private static TimeAttackDungeonObject State => ZorvAccount.Instance.TimeAttackObject;

    protected override void OnCreate()
    {
        base.OnCreate();
        // The field is read at the click, so SetUI must have found the difficulty by then.
        enemyInfoButton.onClick.Add(() => UIManager.Instance.OpenAsync<UIEnemyInfoPopup>(popup => popup.SetData(geas!)));
        enterButton.onClick.Add(OnClickEnter);
    }

    public void SetData(long difficulty, long dungeon)
    {
        geasId = difficulty;
        dungeonId = dungeon;
        SetUI();
    }

    public override void OnOpened(bool isBack)
    {
        base.OnOpened(isBack);
        geasGrid.CloseTooltip();
    }

    public void SetUI()
    {
        // A failed lookup leaves the labels, icons and button as they were.
        if (!DataManager.Need<TimeAttackDungeonData>().TryGetTimeAttackDungeonGeasInfo(geasId, out geas))
        {
            AskAnew();
            return;
        }
        difficultyNumberLabel.Text = $"{geas.Difficulty:D2}";
        difficultyNameLabel.Text = DataManager.Need<LocalizeEtcData>().GetName(geas.LocalizeEtcKey);
        recommandLevelLabel.Text = UIService.GetParcelLevelText(geas.RecommandLevel);
        UIService.SetUISprite(groundThemeIcon, DataManager.Need<GroundData>()
            .TryGetValue(geas.GroundId, out var ground) ? UIService.GetStageTopographyIconSpriteName(ground.StageTopography) ?? "" : "");
        geasGrid.SetGeasIcons(geas);
        var (room, battles) = (State.GetPlayableRoom(), ConstData.CommonData.TimeAttackDungoenPlayCountPerTicket);
        // This counts the battles left: with three per ticket and one played it reads 2/3. Without
        // a room the text is blank and the button below is inactive.
        playCountLabel.Text = room == null ? "" : $"{battles - room.PlayCount}/{battles}";
        enterButton.IsActive = room != null;
    }

    /// <summary>What stands here differs from what the server knows.</summary>
    private static void AskAnew()
    {
        State.ResetSyncTime();
        TimeAttackDungeonObject.SendToLobbyForSync();
    }

    /// <summary>Students that have fought in this room rest until it is closed.</summary>
    private void OnClickEnter()
    {
        // The room is asked for again, because it may have closed since SetUI made the button
        // active.
        if (State.GetPlayableRoom() is not TimeAttackDungeonRoomDB room)
        {
            AskAnew();
            return;
        }
        if (!DataManager.Need<GroundData>().TryGetValue(geas!.GroundId, out var ground))
        {
            UIManager.Instance.OpenAsync<UIPopup_System>(static popup => popup.Initialize("GeasExcel 혹은 Ground 데이터 오류", null));
            return;
        }
        // The ids are copied so that the battle starts with those of this click, even if SetData
        // gives the popup others before the team is confirmed.
        var (difficulty, dungeon) = (geasId, dungeonId);
        UIManager.Instance.OpenAsync<UIFormation>(formation =>
        {
            // The popup is closed only here, in the formation's callback, so it stays up until
            // that runs.
            UIManager.Instance.Close(this);
            formation.SubStageCostAmount = "";
            formation.Init(UIFormation.From.TimeAttackDungeon, difficulty,
                (_, number) => State.RequestStartBattle(room, number, formation.UIEchelonInfo.AssistUse, difficulty, dungeon),
                ground.StageTopography, [.. room.GetUsedCharacterDBIds()], -1, room.IsPractice);
        });
    }

    public override void OnAndroidBackButton()
    {
        // While a tooltip is up, the back button closes only that; the next press leaves the
        // popup.
        if (geasGrid.IsTooltipActive())
            geasGrid.CloseTooltip();
        else
            base.OnAndroidBackButton();
    }

    public override void Sample()
    {
        SampleAccount.Fill();
        SetData(32104, 1);
    }
}
