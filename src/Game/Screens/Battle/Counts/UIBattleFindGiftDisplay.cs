/*
 * Follows a hunt for gifts through its course: InitializeStartFindGift names it, OnStartProcess
 * takes up a target, Update runs the clock, and OnEndFindGift adds the gifts to the sum. While a
 * process is held, OnCharacterDied is subscribed to it, and ClearProcess is the one place that
 * undoes both. The level over the target's head belongs to UIHPBar and is borrowed through Level.
 */
using System.Globalization;

namespace Zorv.Screens;

/// <summary>A hunt for gifts: how many were won, and how long the target of the moment can still be caught.</summary>
public sealed class UIBattleFindGiftDisplay : Behaviour
{
    [Bind] public Label countLabel = null!;

    /// <summary>Outside a hunt, between two, and while one runs.</summary>
    [Bind] public Label defaultTimeLabel = null!, disabledTimeLabel = null!, findGiftTimeLabel = null!;

    private GroundCommandFindGift.FindGiftProcess? currentProcess;
    /// <summary>
    /// The label shows countSum, from hunts that have ended, plus currentFindGiftCount from the one
    /// that runs.
    /// </summary>
    private int countSum, currentFindGiftCount, shownHundredths;

    /// <summary>A target's figure comes a moment after her, and only then her level.</summary>
    private Character? awaited;

    /// <summary>Of the hunt that runs; its gifts are known by it.</summary>
    public string UniqueName { get; private set; } = "";

    public void InitializeOnUIBattleOpen()
    {
        ClearProcess();
        findGiftTimeLabel.Text = "";
        countSum = 0;
        currentFindGiftCount = 0;
        SetCurrentBoxCount();
        ShowTime(disabledTimeLabel);
        SceneObject.SetActive(true);
    }

    private void ShowTime(Label shown)
    {
        foreach (var label in new[] { defaultTimeLabel, disabledTimeLabel, findGiftTimeLabel })
            label.SceneObject.SetActive(label == shown);
    }

    private void SetCurrentBoxCount() =>
        countLabel.Text = string.Create(CultureInfo.InvariantCulture, $"x{countSum + currentFindGiftCount}");

    public void InitializeStartFindGift(string commandUniqueName)
    {
        UniqueName = commandUniqueName;
        currentFindGiftCount = 0;
        ShowTime(findGiftTimeLabel);
    }

    public void OnStartProcess(GroundCommandFindGift.FindGiftProcess process, int clearCount)
    {
        SceneObject.SetActive(true);
        // Must come before currentProcess is replaced, or the handler would stay on the old
        // process.
        ClearProcess();
        currentProcess = process;
        currentFindGiftCount = clearCount;
        // A value the clock cannot reach, as the time is held at 0 or above, so the next Update
        // writes the label in any case.
        shownHundredths = -1;
        process.CharacterDieAction += OnCharacterDied;
        awaited = process.Character;
        SetCurrentBoxCount();
    }

    /// <summary>Told before the last gift has fallen, so the display still listens.</summary>
    public void OnEndFindGift(int clearCount)
    {
        currentFindGiftCount = clearCount;
        SetCurrentBoxCount();
        // The finished hunt moves into the sum and its own count returns to 0, so it is not
        // counted twice. After 5 earlier gifts and 3 new ones the label reads "x8", and countSum
        // is 8.
        countSum = countSum + clearCount;
        currentFindGiftCount = 0;
        ShowTime(disabledTimeLabel);
        HideLevel();
    }

    protected override void Update()
    {
        if (currentProcess is not GroundCommandFindGift.FindGiftProcess process)
            return;
        if (awaited is not null)
            ShowLevel(awaited);
        // Hundredths are what the label can show, so text is made only when they change. 12345
        // milliseconds give 1234, written "12.34".
        var hundredths = (int)(Math.Max(0, process.TimeLimitMilliSeconds) / 10);
        if (hundredths == shownHundredths)
            return;
        shownHundredths = hundredths;
        findGiftTimeLabel.Text = string.Create(CultureInfo.InvariantCulture, $"{hundredths / 100 % 60:00}.{hundredths % 100:00}");
    }

    /// <summary>An enemy's gift falls where she stood.</summary>
    private void OnCharacterDied(Character character)
    {
        // The box needs both a character and a running WeekDungeonTask; the process is let go
        // either way.
        if (character is not null && TaskManager.Instance.GetTask<WeekDungeonTask>() is WeekDungeonTask flow)
            CreateRewardItem(flow.PickModuleRewardEffect(UniqueName), character.PositionVisual);
        ClearProcess();
    }

    private static void CreateRewardItem(string path, System.Numerics.Vector3 position)
    {
        if (path is "" or "empty")
            return;
        ResourceService.LoadAsync<SceneObject>(path, template =>
        {
            // The box may come when the battle is over.
            if (template == null || TaskManager.Instance.GetTask<ZorvBattleTask>()?.Battle is null)
                return;
            var box = SceneObject.Instantiate(template);
            box.Transform.Position = position;
            box.GetOrAddComponent<DropItemBoxVisual>().Initialize();
        });
    }

    private void ClearProcess()
    {
        if (currentProcess is GroundCommandFindGift.FindGiftProcess process)
            process.CharacterDieAction -= OnCharacterDied;
        currentProcess = null;
        HideLevel();
    }

    /// <summary>
    /// Asks whether UIManager is alive first, because OnDisable also comes through here and may run
    /// while the screens are being taken down.
    /// </summary>
    private static BossLevelWidget? Level => UIManager.IsAlive ? UIManager.Instance.Get<UIHPBar>()?.BossLevelWidget : null;

    private void ShowLevel(Character target)
    {
        // Any return here leaves awaited set, so Update tries again until the target's visual is
        // found.
        if (Level is not BossLevelWidget widget
            || TaskManager.Instance.GetTask<ZorvBattleTask>() is not { Handler: BattleSceneHandler scene } || scene == null
            || scene.ActorComponent.FindActor(target.EntityId) is not CharacterVisual visual)
            return;
        awaited = null;
        // The level is one above the gifts already won in this hunt: after 2 it is 3.
        widget.SetLevel(ScreenLooks.Localize("WeekDungeon_FindGift_Boss_Level", currentFindGiftCount + 1));
        widget.SceneObject.SetActive(true);
        widget.StandOver(visual);
    }

    private void HideLevel()
    {
        // Forgets the target too, or the next Update would bring the level back.
        awaited = null;
        Utility.SetActive(Level, false);
    }

    protected override void OnDisable()
    {
        // Ends the subscription, so a process that outlives the display does not call into it.
        ClearProcess();
        ShowTime(defaultTimeLabel);
    }
}
