/*
 * Carries script commands to the battle screen and what surrounds it: HP bars, sound, operator
 * lines, the confrontation gauge, gifts, wave counts and emojis. Visualize either acts at once or
 * leaves callbacks on the command for later. Screens and templates load asynchronously, so the
 * work that needs them sits in callbacks. OpenBars and Speak are shared between the classes, and
 * the static stoppedMusic links a command that stops the music with a later one that brings it
 * back.
 */
using System.Collections;

namespace Zorv.Presentation;

/// <summary>Shows or hides what lies over the field, and what is heard with it.</summary>
public sealed class GroundCommandShowBattleUIVisual : GroundCommandVisual<GroundCommandShowBattleUI>
{
    /// <summary>
    /// Handed to SetSnapShot as its second argument: 0.5 on the way back to the normal mix, 1.5 on
    /// the way to the fade-out.
    /// </summary>
    private const float ReturnSeconds = 0.5f, LeaveSeconds = 1.5f;

    /// <summary>The music that a command of this battle has stopped.</summary>
    private static BGMExcel? stoppedMusic;

    public override void Visualize(Battle battle)
    {
        // Screen, sound and music are three separate switches, so one command can show the screen
        // and still keep the music off.
        if (Command.IsShow)
            Show(battle);
        else
            Hide();
        SoundManager.Instance.SetSnapShot(Command.SoundOn ? "DefaultMix" : "BattleEndFadeOut",
            Command.SoundOn ? ReturnSeconds : LeaveSeconds);
        if (!Command.BGMOn)
        {
            // Read before Stop, while the player still has its current track. The command gets the
            // track as well as the static field.
            stoppedMusic = Command.CurrentBGMExcel = BGMPlayer.Instance.CurBGMExcel;
            BGMPlayer.Instance.Stop();
        }
        else if (stoppedMusic is BGMExcel music)
        {
            // Once: by the next time a boss may have brought music of his own.
            stoppedMusic = null;
            BGMPlayer.Instance.Play(music);
        }
    }

    /// <summary>
    /// A static field outlives its battle; without this, the next battle could start the music of
    /// the last.
    /// </summary>
    protected override void OnDestroy() => stoppedMusic = null;

    private void Show(Battle battle)
    {
        // Undoes the Alpha of 0 that Hide sets when the screen disappears instantly.
        OpenBars(battle, static bars => bars.Alpha = 1);
        UIManager.Instance.OpenAsync<UIBattle>(screen =>
        {
            screen.SetShowBattleStartSign(Command.ShowBattleStartSign);
            screen.CostGauge.SetActiveFullFx(false);
        });
    }

    private void Hide()
    {
        Screen?.SetHideBattleUI();
        // The slow way leaves everything further to the screen's own routine and returns. Setting
        // the bars' Alpha and closing the screen belong to the instant way only.
        if (!Command.DisappearInstantly)
        {
            if (Screen is UIBattle screen)
                StartRoutine(screen.CoDisappear());
            return;
        }
        if (UIManager.Instance.Get<UIHPBar>() is UIHPBar bars)
            bars.Alpha = 0;
        UIManager.Instance.Close<UIBattle>();
    }

    /// <summary>Below the numbers and the banner of cut-ins.</summary>
    internal static void OpenBars(Battle battle, Action<UIHPBar>? ready)
    {
        // If the bars are already visible, ready runs at once; otherwise it is handed to
        // OpenAsync. It may be null when the caller only wants the bars open.
        if (UIManager.Instance.Get<UIHPBar>() is { SceneObject.ActiveInHierarchy: true } bars)
            ready?.Invoke(bars);
        else
            UIManager.Instance.OpenAsync(ready, insertDepthUnderUI: static other => other is UIDamageFloater or UIExSkillPlayer);
        // Places the bar of each living fighter again, whether or not the layer had to be opened.
        // Fighters without an actor or a bar are passed over.
        foreach (var fighter in battle.AllAliveCharacters)
            if (Handler?.ActorComponent.FindActor(fighter.EntityId)?.HPBar is HPWidgetBase bar && bar != null)
                bar.SetPosition();
    }
}

public sealed class GroundCommandHideHPBarVisual : GroundCommandVisual<GroundCommandHideHPBar>
{
    public override void Visualize(Battle battle)
    {
        if (Command.IsShow)
            GroundCommandShowBattleUIVisual.OpenBars(battle, null);
        // Several actors may answer to one name, and each of them is switched.
        foreach (var actor in ActorsOf(Command.CommandID))
        {
            // Leaves alone actors without a usable bar, dead ones, and those with an immunity to
            // ForcedIdle. This holds for hiding as well as for showing.
            if (actor is not { HPBar: HPWidgetBase bar, Character: { Alive: true } fighter } || bar == null
                || fighter.HasStatusImmune(HeroStatus.ForcedIdle))
                continue;
            // Before the bar is switched on, so that it doesn't appear where it stood last.
            bar.SetPosition();
            bar.SceneObject.SetActive(Command.IsShow);
        }
    }
}

public sealed class GroundCommandShowFeverUIVisual : GroundCommandVisual<GroundCommandShowFeverUI>
{
    public override void Visualize(Battle battle) => Screen?.CostGauge.ShowFeverTimeByGroundCommand(Command.Show);
}

public sealed class GroundCommandOperatorVisual : GroundCommandVisual<GroundCommandOperator>
{
    public override void Visualize(Battle battle) => StartRoutine(CoVisualize());

    private IEnumerator CoVisualize()
    {
        // Also ends when the handler is gone, because the pattern then fails. That is why the
        // handler is checked again before anything is said.
        while (Handler is { BattleState: BattleSceneState.Preparing })
            yield return null;
        if (Handler != null)
            Speak(Command.GroupId);
    }

    /// <summary>
    /// A null or empty group says nothing, so waves can pass on their operator fields unchecked.
    /// </summary>
    internal static void Speak(string? groupId)
    {
        if (!string.IsNullOrEmpty(groupId))
            UIManager.Instance.GetOrOpenAsync<UIOperator>(screen => screen.Show(groupId));
    }
}

/// <summary>Two sides pull at one bar.</summary>
public sealed class GroundCommandActivateConfrontationGaugeVisual : GroundCommandVisual<GroundCommandActivateConfrontationGauge>
{
    /// <summary>
    /// Set only by the visual that created the bar, so it also tells OnDestroy whether there is a
    /// subscription to remove.
    /// </summary>
    private ConfrontationGauge? confrontationBar;

    public override void Visualize(Battle battle)
    {
        // Leaves both when there is no screen and when the screen already has a bar.
        if (Screen is not { ConfrontationBar: null } screen)
            return;
        ResourceService.LoadAsync<ConfrontationGauge>("ui/topconfrontationgauge", template =>
        {
            // All of it is checked again, since the visual, the screen or its free place may have
            // gone while the template loaded.
            if (template == null || this == null || screen == null || screen.ConfrontationBar != null)
                return;
            confrontationBar = screen.ConfrontationBar = SceneObject.Instantiate(template, screen.ConfrontationGaugeParent);
            confrontationBar.SetGauge(Command.StartGaugeValue, Command.MaxGaugeValue);
            confrontationBar.SetPortrait(Command.PortraitPathLeft ?? "", Command.PortraitPathRight ?? "");
            // The start value is drawn first; the current one follows when Open calls back.
            confrontationBar.Open(() => RefreshGauge(Command.CurrentGaugeValue, Command.MaxGaugeValue, Command.TargetCharacter));
            Command.GaugeChanged += Gauge_GaugeChanged;
        });
    }

    protected override void OnDestroy()
    {
        // Tests the reference alone, so the handler is removed even if the bar itself was
        // destroyed earlier.
        if (confrontationBar is not null)
            Command.GaugeChanged -= Gauge_GaugeChanged;
    }

    private void Gauge_GaugeChanged(object? sender, GroundCommandActivateConfrontationGauge.GaugeChangedEventArgment e) =>
        RefreshGauge(e.Current, e.Max, e.TargetCharacter);

    private void RefreshGauge(long current, long max, Character? targetCharacter)
    {
        if (confrontationBar is not ConfrontationGauge bar || bar == null)
            return;
        // A null target counts as dead. This check stands apart from the next one, so a dead
        // target and an empty gauge both make their call.
        if (targetCharacter is not { Alive: true })
            bar.CloseTargetCharacterDead(Command.HideDelayInSecond);
        // With a maximum of 100, 0 closes the gauge as empty and 100 as full, while 40 only
        // redraws it.
        if (current == 0)
            bar.CloseGaugeEmpty(Command.HideDelayInSecond);
        else if (current == max)
            bar.CloseGaugeFull(Command.HideDelayInSecond);
        bar.SetGauge(current, max);
    }
}

public sealed class GroundCommandFindGiftVisual : GroundCommandVisual<GroundCommandFindGift>
{
    /// <summary>
    /// Hooked here and not in Visualize, so that the handlers are in place before the command is
    /// shown. They are added, not assigned, so a second call would run each of them twice.
    /// </summary>
    public override void SetCommand(GroundCommand command)
    {
        base.SetCommand(command);
        Command.StartProcessAction += process => Screen?.StartFindGiftProcess(process, Command.ClearCount);
        Command.EndAction += () => Screen?.EndFindGift(Command.ClearCount);
    }

    public override void Visualize(Battle battle) => Screen?.StartFindGift(Command.UniqueName ?? "");
}

public sealed class GroundCommandWaveVisual : GroundCommandVisual<GroundCommandWave>
{
    public override void Visualize(Battle battle)
    {
        // These callbacks look up Screen each time they run, so a screen opened after this command
        // is still found.
        Command.StartWaveAction = wave =>
        {
            Screen?.OnStartWave(Command.CurWaveNum, Command.Waves?.Length ?? 0);
            GroundCommandOperatorVisual.Speak(wave.WaveData.StartOperator);
        };
        Command.ClearWaveAction = static wave => GroundCommandOperatorVisual.Speak(wave.WaveData.ClearOperator);
        Command.AllClearAction = static () => Screen?.OnEndWaveCommand();
        // If the screen doesn't count by waves, the number shown is the battle's remaining
        // enemies, renewed when an entity is added. Otherwise it is the command's own TotalCount.
        if (UIBattle.GetCountDisplayType(battle) != UIBattle.CountDisplayType.Wave)
        {
            Command.OnAddEntityAction = () => Screen?.OnWaveCountChanged(battle.RemainEnemyCount);
            return;
        }
        Command.TotalCountChangedAction = () => Screen?.OnWaveCountChanged(Command.TotalCount);
        // The callback reports only changes, so the first number is set here.
        Screen?.OnWaveCountChanged(Command.TotalCount);
    }
}

public sealed class GroundCommandWaveLoopVisual : GroundCommandVisual<GroundCommandWaveLoop>
{
    public override void Visualize(Battle battle) => Command.OnAddEntityAction = () => Screen?.OnWaveCountChanged(battle.RemainEnemyCount);
}

public sealed class GroundCommandCharacterEmojiVisual : GroundCommandVisual<GroundCommandCharacterEmoji>
{
    public override void Visualize(Battle battle)
    {
        // The 1 stands where the repeating command passes its LoopCount.
        foreach (var actor in ActorsOf(Command.CommandID))
            actor.CombatEmoji?.Play(Command.EmojiEvent, 1);
    }
}

public sealed class GroundCommandCharacterEmojiRepeatVisual : GroundCommandVisual<GroundCommandCharacterEmojiRepeat>
{
    public override void Visualize(Battle battle)
    {
        foreach (var actor in ActorsOf(Command.CommandID))
        {
            // Stopping applies only if this very emoji is still the current one; another that has
            // taken its place plays on.
            if (Command.IsPlay)
                actor.CombatEmoji?.Play(Command.EmojiEvent, Command.LoopCount);
            else if (actor.CombatEmoji?.CurrentEmoji == Command.EmojiEvent)
                actor.CombatEmoji.Stop();
        }
    }
}
