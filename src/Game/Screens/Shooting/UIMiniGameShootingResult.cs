/*
 * Shows the outcome of a run: victory or defeat, student, time, section reached and rewards.
 * Initialize reads most of this from the manager, so it has to be called while the run's data is
 * still there. It then loads the student's portrait asynchronously and lays out the reward cards,
 * reusing those that exist. OK and the back key both close the screen and leave the game through
 * the manager.
 */
using Zorv.MinigameShooting;

namespace Zorv.Screens;

/// <summary>How far a run got, and what it brought. Its button leads back to where the run was chosen.</summary>
public sealed class UIMiniGameShootingResult : UIBase
{
    private const float BarWidth = 1167;
    private const string Content = "00", Beaten = "05";

    [Bind] public SceneObject SpineParent = null!;
    [Bind] public Widget SpineOrder = null!;
    [Bind] public SceneObject VictoryImg = null!;
    [Bind] public SceneObject DefeatImg = null!;
    [Bind] public Label StageName = null!;
    [Bind] public Label PlayerCharacter = null!;
    [Bind] public Label BattleTime = null!;
    [Bind] public Label ClearStage = null!;
    [Bind] public ZorvButton OkButton = null!;
    [Bind] public UIMiniGameShootingArriveSection UIArriveSection = null!;
    [Bind] public UIParcelCard RewardPrefab = null!;
    [Bind] public ScrollView RewardsScroll = null!;
    [Bind] public Grid RewardsGrid = null!;

    private PortraitSpineCharacter? portraitSpineCharacter;
    /// <summary>
    /// Filled at the first use of RewardParcels and then extended by CreateParcels, so the grid is
    /// searched once.
    /// </summary>
    private List<UIParcelCard>? _RewardParcels;

    public List<UIParcelCard> RewardParcels => _RewardParcels ??= RewardsGrid.GetComponentsInChildren<UIParcelCard>(includeInactive: true);

    public override bool HasBGM => false;

    public override ZorvButton? AnswerToEnter => OkButton;

    protected override void OnCreate()
    {
        base.OnCreate();
        OkButton.onClick.Add(OnClickOk);
        // Serves as the template that CreateParcels copies; SetRewards switches the copies on.
        RewardPrefab.SceneObject.SetActive(false);
    }

    /// <summary>`clearSection` is the number of the street in which it ended, from 1.</summary>
    public void Initialize(bool isWin, int clearSection, List<ParcelInfo>? parcelInfos)
    {
        var run = MGSManager.Instance;
        var student = run.Setting.PlayerSetting.CharacterId;
        VictoryImg.SetActive(isWin);
        DefeatImg.SetActive(!isWin);
        // The cases are tried in order: a missing player reads as fallen even when time has run
        // out too, and a run given up with time left gets the plain text. It is also set after a
        // win, where the image is hidden.
        DefeatImg.GetComponent<Label>()!.Text = ScreenLooks.Localize("UI_MINIGAMESHOOTING_DEFEAT" + run switch
        {
            { Player: null } => "_FALLEN",
            { LeftTime: <= 0 } => "_TIME",
            _ => "",
        });
        StageName.Text = ScreenLooks.Localize($"UI_MINIGAMESHOOTING_STAGE_NAME_{run.Setting.StageId}");
        PlayerCharacter.Text = ScreenLooks.Localize($"UI_MINIGAMESHOOTING_CHARACTER_NAME_{student}");
        BattleTime.Text = ShootingLooks.Clock(run.BattleTime);
        ClearStage.Text = UIService.SetMiniGameShootingSectionName(clearSection);
        // With 5 sections and an end in the third, the bar is filled to (3 - 1) / 4 = 0.5 and the
        // icons stand 1167 / 4 = 291.75 apart.
        UIArriveSection.SetData(BarWidth, run.Sections.Count, clearSection);
        // Has to follow the switching of DefeatImg, since SetSpine reads the outcome from whether
        // that image is active.
        SetSpine(student);
        SetRewards(parcelInfos ?? []);
    }

    public void SetSpine(long characterId)
    {
        // Removes the portrait of an earlier call, so that two don't stand in the same place.
        if (portraitSpineCharacter != null)
            Destroy(portraitSpineCharacter.SceneObject);
        // Cleared at once because the new one arrives later, or not at all when the character has
        // no row or no portrait name.
        portraitSpineCharacter = null;
        var face = DefeatImg.ActiveSelf ? Beaten : Content;
        if (MiniGameShootingData.Load().TryGetCharacterExcel(characterId, out var row)
            && row.SpineResourceName is { Length: > 0 } portrait)
            UIService.LoadPortraitSpineCharacterAsyncWithClip(portrait, face, SpineParent, SpineOrder, loaded =>
            {
                portraitSpineCharacter = loaded;
                // The load can end without a portrait; the screen then simply shows none.
                if (loaded != null)
                    loaded.PlayWhenShown(face);
            });
    }

    public void SetRewards(List<ParcelInfo> rewards)
    {
        // Makes enough cards first, since the loop below runs over cards, not rewards, and would
        // drop what doesn't fit.
        CreateParcels(rewards.Count);
        for (var i = 0; i < RewardParcels.Count; i++)
        {
            // Spare cards from a longer list are hidden, not destroyed, and can be used again.
            RewardParcels[i].SceneObject.SetActive(i < rewards.Count);
            if (i < rewards.Count)
                RewardParcels[i].SetData(rewards[i], RewardTag.Default);
        }
        RewardsGrid.Reposition();
        RewardsScroll.ResetPosition();
    }

    public void CreateParcels(int totalParcelCount)
    {
        // Adds just what is lacking: 6 rewards with 4 cards make 2 new ones. Each copy also goes
        // into the cached list, which isn't read from the grid again.
        while (RewardParcels.Count < totalParcelCount)
            RewardParcels.Add(SceneObject.Instantiate(RewardPrefab, RewardsGrid.Transform));
    }

    public void OnClickOk()
    {
        UIManager.Instance.Close(this);
        MGSManager.Instance.ExitGame();
    }

    /// <summary>
    /// Goes through the button's handler, so the back key also leaves the game instead of only
    /// closing the screen.
    /// </summary>
    public override void OnBack() => OnClickOk();

    public override void SampleLoading() => RunSample.Stand();

    public override void Sample()
    {
        // Initialize reads the run's settings and sections, so a sample run is prepared if no
        // stage is set yet.
        if (MGSManager.Instance.Setting.StageId == 0)
            RunSample.Prepare();
        Initialize(true, 5, [new(ParcelType.Currency, (long)CurrencyTypes.Gold, 7880), new(ParcelType.Item, 11, 4)]);
    }
}
