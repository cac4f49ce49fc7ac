/*
 * Plays a fighter's skill timelines on the battlefield and, for EX skills of students in the
 * player's group, a full-screen cut-in before them. PlayExSkill decides between the two. With a
 * cut-in, CoPlayCutIn queues this player in the static CutinPlaylist, waits until it stands at the
 * front, freezes the battle and plays; OnLastFrameProcessed then starts the way back to the
 * battle's picture, and OnCutInStopped undoes the freeze and plays the field timeline. Queue,
 * transitions and banner routine are static and shared by all fighters, so what one has taken is
 * either given back or left to the next in line. Initialize must run before the play methods;
 * CreateExSkillTransitionPlayer and ReleaseExSkillTransitionPlayer enclose the battle.
 */
using System.Collections;
using System.Globalization;

namespace Zorv.Presentation;

/// <summary>
/// Plays skills' scenes on a fighter's director. An EX skill may have a cut-in before it: she alone fills the screen while the battle
/// stands still. Several of them play one after another.
/// </summary>
public sealed class SkillTimelinePlayer : Behaviour
{
    private const string MainTransition = "Effect/Common/FX_Common_SkillCutin_TransitionA", SupportTransition = MainTransition + "_Support";
    private const float SoundSeconds = 0.1f;

    /// <summary>
    /// Index 0 has the screen, the rest wait in order of arrival. A player enters in CoPlayCutIn
    /// and goes out in Leave; one that waits is in here without being frozen.
    /// </summary>
    private static readonly List<SkillTimelinePlayer> CutinPlaylist = [];
    /// <summary>
    /// Null until the asynchronous load has finished, and again after the release, hence the
    /// null-conditional calls.
    /// </summary>
    private static (ExSkillTransitionPlayer? In, ExSkillTransitionPlayer? Out) mainTransition, supportTransition;

    /// <summary>Waits to tell whose skill it was.</summary>
    private static Routine? bannerRoutine;

    private readonly LayerTemporaryChanger layerChanger = new();
    private readonly CharacterMaterialContainer materialContainer = new();
    private EntityVisual entityVisual = null!;
    private TimelineDirector? playableDirector;
    private TimelineEnvironment? timelineEnvironment;
    private LayerPresetLoader? layerPresetLoader;
    private Camera? cutInCamera;
    private GroupTag entityGroupTag;
    /// <summary>
    /// isFrozen is kept apart from the queue: it says that Freeze has run and Unfreeze is still
    /// owed, even if CutinPlaylist was cleared meanwhile.
    /// </summary>
    private bool isShowExCutin, isSupporter, hadShownCutInAtleastOnce, isFrozen;
    private Timeline? exSkillPlayAsset, exSkillCutInAsset;
    /// <summary>
    /// Handles for the scene's lighting: Freeze passes them by reference to be filled, ReleaseLight
    /// to be given back.
    /// </summary>
    private object? envColors, shadowColor, fog;
    private Action? onCutInFinished;

    /// <summary>The menu doesn't open right after it.</summary>
    public static long LastExSkillTimeLineStartFrame { get; private set; } = -1000;

    public static bool IsPlayingAny => CutinPlaylist.Count > 0;

    /// <summary>Also while the battle's own picture comes back.</summary>
    public static bool IsShowing => IsPlayingAny || bannerRoutine != null;

    private (ExSkillTransitionPlayer? In, ExSkillTransitionPlayer? Out) Transition => isSupporter ? supportTransition : mainTransition;

    private static Battle? Battle => TaskManager.Instance.GetTask<ZorvBattleTask>()?.Battle;

    private bool IsOfPlayer => Battle is Battle battle && entityGroupTag == battle.PlayerGroup.GroupTag;

    /// <summary>`showsBanner`: neither summoned nor lent nor bound to something that flies.</summary>
    public void Initialize(GroupTag group, EntityVisual visual, TimelineDirector? director, bool showsBanner, bool isSupporter)
    {
        entityGroupTag = group;
        entityVisual = visual;
        playableDirector = director;
        isShowExCutin = showsBanner;
        this.isSupporter = isSupporter;
        // Starts the count for ShowSkillCutIn.Once again, so a fighter that is initialized anew
        // may show her cut-in once more.
        hadShownCutInAtleastOnce = false;
        timelineEnvironment = SceneObject.GetOrAddComponent<TimelineEnvironment>();
        timelineEnvironment.TimelineFinishType = TimelineEnvironment.FinishType.Return;
        timelineEnvironment.SkipEnvironmentSetting = false;
        layerPresetLoader = visual.GetComponent<LayerPresetLoader>();
        cutInCamera = visual.SceneObject.GetComponentInChildren<Camera>(includeInactive: true);
        if (cutInCamera == null)
            return;
        // The mask must fit the layers on which Freeze puts her: those of the preset, or
        // ExSkillCutScene alone, as 1 shifted by a layer's number sets just that layer's bit.
        cutInCamera.CullingMask = layerPresetLoader != null ? layerPresetLoader.collectedLayerMask : 1 << Layer.ExSkillCutScene;
        timelineEnvironment.TimelineCamera = cutInCamera;
        // Whatever colour the place's light has, she has her own.
        timelineEnvironment.TimelineLight = visual.SceneObject.GetComponentInChildren<Light>(includeInactive: true);
        // Wherever the sun stands, her face is seen.
        timelineEnvironment.TimelineCharLight = visual.SceneObject.GetComponentInChildren<CharacterLight>(includeInactive: true);
    }

    // In the battle.

    public void PlayPublicSkill(Timeline? playableAsset)
    {
        // PlayExSkill and OnCutInStopped hand their asset on unchecked, so a skill without a field
        // timeline ends here.
        if (playableAsset == null || playableDirector == null)
            return;
        if (timelineEnvironment != null)
            timelineEnvironment.SkipEnvironmentSetting = true;
        playableDirector.Clock = DirectorClock.Game;
        playableDirector.Timeline = playableAsset;
        playableDirector.Time = 0;
        playableDirector.Play();
    }

    public void PlayExSkill(Timeline? playAsset, Timeline? cutInAsset, long characterId, SkillDataPack skillDataPack, bool isFormConversed,
        Action? cutInFinishAction)
    {
        exSkillPlayAsset = playAsset;
        exSkillCutInAsset = cutInAsset;
        onCutInFinished = cutInFinishAction;
        // ShowsCutIn stands last because asking it has effects: it uses up a lent student's first
        // time or records today's showing, which must not happen when there is nothing to play.
        if (cutInAsset != null && playableDirector != null && ShowsCutIn(skillDataPack))
        {
            // Battle isn't null here: without one IsOfPlayer is false, and so is ShowsCutIn.
            LastExSkillTimeLineStartFrame = Battle!.CurrentFrame;
            StartRoutine(CoPlayCutIn(characterId, skillDataPack, isFormConversed));
            return;
        }
        // Without a cut-in the finish action runs at once, so whoever waits for it goes on either
        // way. The banner then comes directly, for a skill whose cut-in was held back or whose
        // behaviour counts as an EX skill.
        TellFinished();
        PlayPublicSkill(playAsset);
        if (cutInAsset != null || HeroService.IsExSkillUseBehavior(skillDataPack.Action.BehaviorType))
            OpenSkillPortraitUI(characterId, skillDataPack, isFormConversed);
    }

    // Whether a cut-in is shown.

    private bool ShowsCutIn(SkillDataPack skill)
    {
        if (!IsOfPlayer || entityVisual.BattleEntity is not { TacticEntityType: TacticEntityType.Student })
            return false;
        return IsLent ? ShowsLent() : ShowsOwn(SkillCutInUniqueName(skill));
    }

    private bool IsLent => entityVisual.BattleEntity is Character { IsNPC: true } or SupportActor { IsNPC: true };

    /// <summary>The ground decides for students that the player doesn't own.</summary>
    private bool ShowsLent()
    {
        DataManager.Need<GroundData>().TryGetShowNPCSKillCutIn(Battle!.GroundId, out var show);
        // The first time is used up whatever the ground says. With Once, the first call gives true
        // and the second false; with Always both give true.
        var isFirst = !hadShownCutInAtleastOnce;
        hadShownCutInAtleastOnce = true;
        return show == ShowSkillCutIn.Always || show == ShowSkillCutIn.Once && isFirst;
    }

    private static bool ShowsOwn(string key)
    {
        var (records, shown) = (ClientSaveDataRepository.Instance, ClientSaveDataRepository.Instance.Get<ShowSkillCutInSaveData>());
        var option = records.Get<ClientOption>().SkillCutIn;
        if (option == SkillCutIn.Never || option == SkillCutIn.OnceADay && shown.HasBeenToday(key))
            return false;
        // Recorded under any option that shows the cut-in, so a player who changes to OnceADay
        // later in the day doesn't get the same one again.
        shown.Add(key);
        shown.Save();
        return true;
    }

    /// <summary>
    /// Account and skill group make the key: accounts on one machine are counted apart, and skills
    /// with the same GroupId count as one.
    /// </summary>
    private static string SkillCutInUniqueName(SkillDataPack skill) =>
        string.Create(CultureInfo.InvariantCulture, $"SkillCutInCheck_{AssetHost.AccountServerId()}_{skill.Excel.GroupId}");

    // The cut-in.

    private IEnumerator CoPlayCutIn(long characterId, SkillDataPack skill, bool isFormConversed)
    {
        // Another skill of hers may take the field meanwhile.
        var cutIn = exSkillCutInAsset!;
        // One entry for each player: Leave removes a single one, so a second would keep
        // IsPlayingAny true after she has finished.
        if (CutinPlaylist.Contains(this))
        {
            Log.Error(string.Create(CultureInfo.InvariantCulture, $"중복 컷인입니다. : {characterId}, {cutIn.Name} "));
            yield break;
        }
        CutinPlaylist.Add(this);
        // The student's own movement of the skill has begun by then, and goes on afterwards.
        do
            yield return null;
        while (CutinPlaylist[0] != this);
        // A banner still waiting from the cut-in before would bring the battle's interface back in
        // the middle of this one, so it is dropped.
        UIManager.Instance.StopRoutine(bannerRoutine);
        bannerRoutine = null;
        Freeze();
        TimeLinePlayer.Instance.Play(playableDirector!, cutIn, TimeScaleService.CachedTimeScale, true, OnCutInStopped,
            () => OnLastFrameProcessed(characterId, skill, isFormConversed));
    }

    /// <summary>Everything but her stands still, unseen and unheard.</summary>
    private void Freeze()
    {
        isFrozen = true;
        var (manager, speed) = (UIManager.Instance, TimeScaleService.CachedTimeScale);
        if (CameraHelper.IsLetterBoxInBattle && manager.LetterBox is UILetterBox bars && bars != null)
            manager.MoveToPerspectiveUI(bars.SceneObject, Layer.UIOverlay3D);
        AudioService.AllPauseAudioSources(true, true);
        SoundManager.Instance.SetSnapShot(ConstData.AudioData.ExSkillCutInSnapShotName ?? "", SoundSeconds);
        TimeScaleService.Pause(this, 0, speed);
        // Captured before the interface is hidden and lighting and layers change, so that the
        // transition starts from what the player was looking at.
        Transition.In?.Capture(manager.CurrentCamera);
        manager.HideUIs(manager.GameCamera);
        SceneLightingLoader.SetEnvColorsToDefault(ref envColors);
        SceneLightingLoader.SetShadowColorToDefault(ref shadowColor);
        SceneLightingLoader.SetFogSettingsToDefault(ref fog);
        entityVisual.SceneObject.GetComponentInChildren<DynamicCharacter>()?.SkipCalculation(int.MaxValue);
        // Unfreeze chooses by the same test, so layerPresetLoader must not change in between;
        // otherwise one of the two would be asked to restore what the other has moved.
        if (layerPresetLoader != null)
            layerPresetLoader.LoadLayers();
        else
            layerChanger.ChangeLayerRecursively(entityVisual.Transform, Layer.Unit, Layer.ExSkillCutScene);
        (entityVisual as SupportActorVisual)?.SetVisibility(true);
        Transition.In?.Resize(cutInCamera);
        Transition.In?.Play(speed, null);
        ScreenService.ChangeMostNarrowAspectRatio(true);
        materialContainer.Save(entityVisual);
    }

    private void OnLastFrameProcessed(long characterId, SkillDataPack skill, bool isFormConversed)
    {
        // This player is still in the queue here: a count of 1 means that nobody waits, 2 or more
        // that another follows. The transition out, the aspect ratio and the banner are then left
        // to the last one.
        var hasNext = CutinPlaylist.Count > 1;
        if (!hasNext)
            Transition.Out?.Capture(cutInCamera);
        ReleaseLight();
        // The next one follows directly.
        if (hasNext)
            return;
        Transition.Out?.Resize(UIManager.Instance.GameCamera);
        Transition.Out?.Hold(TimeScaleService.CachedTimeScale);
        Transition.Out?.Play(TimeScaleService.CachedTimeScale, static () =>
        {
            // Another cut-in may have begun while the transition ran. Its Freeze wants the bars on
            // the overlay, so they stay there until that one ends.
            if (!IsPlayingAny)
                GiveBarsBack();
        });
        ScreenService.ChangeMostNarrowAspectRatio(false);
        // Kept in the static field so that IsShowing stays true and a following cut-in can stop
        // it.
        bannerRoutine = UIManager.Instance.StartRoutine(CoOpenSkillPortraitUI(characterId, skill, isFormConversed));
    }

    private void OnCutInStopped()
    {
        // False when Leave has run before, as from OnDestroy; a late stop then neither tells the
        // end nor plays the field timeline.
        if (!Leave())
            return;
        TellFinished();
        PlayPublicSkill(exSkillPlayAsset);
    }

    /// <summary>Gives back all that she has taken, however she ends. False when there was nothing.</summary>
    private bool Leave()
    {
        // Being out of the queue isn't enough to stop here: ReleaseExSkillTransitionPlayer clears
        // it, and a player frozen at that moment must still let the battle go on.
        if (!CutinPlaylist.Remove(this) && !isFrozen)
            return false;
        if (isFrozen)
            Unfreeze();
        // Also after a student that was still waiting: the one before left it to her.
        if (IsPlayingAny)
            return true;
        AudioService.AllPauseAudioSources(false, true);
        if (UIManager.Instance.LetterBox is UILetterBox bars && bars != null)
            bars.Refresh();
        if (TaskManager.Instance.GetTask<ZorvBattleTask>() is { Handler: not null } task)
            SoundManager.Instance.SetSnapShot(task.AudioMixerSnapshotName, SoundSeconds);
        return true;
    }

    /// <summary>
    /// Undoes what Freeze did to this fighter, the lighting and the time; sound and snapshot wait
    /// in Leave for the end of the queue. Resume must name the same owner as Pause did.
    /// </summary>
    private void Unfreeze()
    {
        isFrozen = false;
        TimeScaleService.Resume(this);
        ReleaseLight();
        // This is also reached from OnDestroy, when her visual may be gone already.
        if (entityVisual != null)
            entityVisual.SceneObject.GetComponentInChildren<DynamicCharacter>()?.SkipCalculation(0);
        if (layerPresetLoader != null)
            layerPresetLoader.RestoreLayers();
        else
            layerChanger.Restore();
        materialContainer.Load();
        materialContainer.Clear();
    }

    /// <summary>
    /// Runs twice for a cut-in that ends normally, at its last frame and in Unfreeze, so the
    /// release has to bear being repeated.
    /// </summary>
    private void ReleaseLight()
    {
        SceneLightingLoader.ReleaseEnvColorsHandle(ref envColors);
        SceneLightingLoader.ReleaseShadowColorHandle(ref shadowColor);
        SceneLightingLoader.ReleaseFogSettingsHandle(ref fog);
    }

    private static void GiveBarsBack()
    {
        if (UIManager.IsAlive && CameraHelper.IsLetterBoxInBattle && UIManager.Instance.LetterBox is UILetterBox bars && bars != null)
            UIManager.Instance.MoveToScreenSpaceUI(bars.SceneObject, Layer.LetterBox);
    }

    private void TellFinished()
    {
        // Emptied before the call: the action runs once at most, and a PlayExSkill started from
        // inside it can set its own without having it wiped out.
        var action = onCutInFinished;
        onCutInFinished = null;
        action?.Invoke();
    }

    /// <summary>A student that goes in the middle of her cut-in, or before it, must not leave the battle standing.</summary>
    protected override void OnDestroy()
    {
        // Leave has to come before IsPlayingAny, as it takes this player out of the queue; if
        // others remain, the screen is theirs to give back. What follows does at once what
        // otherwise happens step by step through the transition and the banner routine.
        if (!UIManager.IsAlive || !Leave() || IsPlayingAny)
            return;
        ScreenService.ChangeMostNarrowAspectRatio(false);
        GiveBarsBack();
        UIManager.Instance.ChangeCamera(null);
        UIManager.Instance.ShowUIs(UIManager.Instance.GameCamera);
    }

    // The banner.

    private IEnumerator CoOpenSkillPortraitUI(long characterId, SkillDataPack skill, bool isFormConversed)
    {
        yield return new WaitRealSeconds(ConstData.CombatData.UIDisplayDelayAfterSkillCutIn * 0.001f * TimeScaleService.CachedTimeScale);
        // A slow machine takes longer over it; the battle's bars would lie on her face.
        while (Transition.Out is { IsLeaving: true })
            yield return null;
        // Cleared only now, so that IsShowing covers both the delay and the transition.
        bannerRoutine = null;
        UIManager.Instance.ShowUIs(UIManager.Instance.GameCamera);
        OpenSkillPortraitUI(characterId, skill, isFormConversed);
    }

    private void OpenSkillPortraitUI(long characterId, SkillDataPack skill, bool isFormConversed)
    {
        // The && binds before the ||: an opponent's skill gets its banner only in the Arena, the
        // player's whatever the battle type. An open scenario suppresses both.
        if (!isShowExCutin || Battle is not Battle battle || !IsOfPlayer && battle.BattleType != BattleTypes.Arena
            || UIManager.Instance.IsOpened(nameof(UIScenarioNew)))
            return;
        UIManager.Instance.Get<UIExSkillPlayer>()?.Play(characterId, DataManager.Need<LocalizeEtcData>()
            .GetSkillName(skill.Excel.LocalizeSkillId), !IsOfPlayer, isFormConversed);
    }

    // The transitions live as long as a battle.

    public static void CreateExSkillTransitionPlayer()
    {
        // The static field outlives a battle, and a frame number of the last one would mean
        // nothing in the next.
        LastExSkillTimeLineStartFrame = -1000;
        Load(MainTransition, static pair => mainTransition = pair);
        Load(SupportTransition, static pair => supportTransition = pair);
    }

    /// <summary>
    /// The pair is stored through a callback because it comes later, and a lambda can't capture a
    /// ref parameter. If the battle has ended by then, nothing is made. One template gives two
    /// objects: In goes on the cut-in's layer, Out, which is sized for the game camera, on
    /// TransparentFX.
    /// </summary>
    private static void Load(string address, Action<(ExSkillTransitionPlayer?, ExSkillTransitionPlayer?)> take) =>
        ResourceService.LoadAsync<SceneObject>(address, template =>
    {
        if (template != null && Battle != null)
            take((Create(template, Layer.ExSkillCutScene), Create(template, Layer.TransparentFX)));
    });

    private static ExSkillTransitionPlayer? Create(SceneObject template, int layer)
    {
        var made = SceneObject.Instantiate(template);
        made.SetLayerOfTree(layer);
        made.SetActive(false);
        return made.GetComponent<ExSkillTransitionPlayer>();
    }

    public static void ReleaseExSkillTransitionPlayer()
    {
        foreach (var transition in (ReadOnlySpan<ExSkillTransitionPlayer?>)[mainTransition.In, mainTransition.Out, supportTransition.In,
            supportTransition.Out])
            if (transition != null)
                Destroy(transition.SceneObject);
        mainTransition = default;
        supportTransition = default;
        // Cleared without Leave: a player still frozen keeps isFrozen, and unfreezes when its
        // timeline stops or it is destroyed.
        CutinPlaylist.Clear();
        if (UIManager.IsAlive)
        {
            // The stopped routine would have shown the interface again, so that is done here in
            // its place.
            UIManager.Instance.StopRoutine(bannerRoutine);
            UIManager.Instance.ShowUIs(UIManager.Instance.GameCamera);
        }
        bannerRoutine = null;
    }
}
