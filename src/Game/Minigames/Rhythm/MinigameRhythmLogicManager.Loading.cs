/*
 * Brings a song and its stage up, restarts it, and takes it all down again. StartRhythmGame is a
 * routine that waits for looks, chart and effects, has Initialize copy options and chart values
 * into the fields, then fills the note pools, opens the battle screen, places camera and figures,
 * and starts the song after a fixed wait. If something it cannot do without is missing, GiveUp
 * unloads and reports it. Restart skips the loading and only prepares and starts again.
 * CoUnloadResources stops play, tells listeners to leave and clears what was made. The preset has
 * to be there before Initialize, which reads it, and Initialize before the effects and the camera.
 */
using System.Collections;
using System.Numerics;

namespace Zorv.Minigames;

// From the lobby onto the stage, and back.
public sealed partial class MinigameRhythmLogicManager
{
    /// <summary>Seconds between the stage's first picture and the song's clock.</summary>
    private const float InitialWaitTimeForGameStart = 3.5f;

    private const string LongEndFigure = "rg_sweeper_razodida_taser_longenddummy", UsualVictory = "ui/uiminigamerhythmvictory";
    /// <summary>
    /// Figures each pool is filled with: twenty for the ends of long notes, ten for each of the
    /// other three.
    /// </summary>
    private const int EndMarks = 20, FiguresOfALane = 10;

    /// <summary>
    /// Indexed by the player's scale option: 0 gives 2, 1 gives 1.5 and 2 gives 1.
    /// </summary>
    private static readonly float[] noteScales = [2, 1.5f, 1];

    private MinigameRhythmPreset preset = new();
    private string[] uiNoteNameArray = [];
    private Color[] longNoteColorArray = [];
    private bool isUINoteFlip, autoPlay;
    private SceneObject? character, cutIn;
    /// <summary>
    /// The pending placement of the target on the interface, kept so that a newer camera position
    /// can replace it.
    /// </summary>
    private Routine? placing;

    [Bind(Optional = true)] public SceneObject? JudgeTargetObject3D;
    [Bind(Optional = true)] public SceneObject? CharacterPositionObject3D;

    /// <summary>From a note's feet to its mark, in interface units. Only y comes from the preset.</summary>
    public Vector3 UiNoteOffset;

    public Vector3 JudgeTargetObject3DPosition { get; private set; }

    /// <summary>The notes of the song, from which each try makes its own.</summary>
    public MinigameBeatmapData Chart { get; set; } = new();

    // What the chart is. Screens show it.

    public string MusicTitle { get; private set; } = "";
    public Difficulty GameDifficulty { get; private set; }
    public string GameDifficultyText { get; private set; } = "";
    public bool IsSpecial { get; private set; }
    public string AlbumCoverPath { get; private set; } = "";
    public long UniqueId { get; private set; }
    public long EventContentId { get; private set; }
    public MiniGameRhythmBgmInfo? BgmInfo { get; private set; }
    public string VictoryUIPrefabName { get; private set; } = UsualVictory;
    public string CharacterSpineName { get; private set; } = "";
    public int MusicLength { get; private set; }
    public float MusicBPM { get; private set; } = 120;

    // What the player wants.

    public float NoteScaleValue { get; private set; } = 1.5f;
    public bool FeverOn { get; private set; } = true;
    public bool SoundEffectOn { get; private set; } = true;

    public ParticleEffect? SweeperParticle { get; private set; }
    public ParticleEffect? SweeperParticleLeft { get; private set; }
    public ParticleEffect? SweeperParticleRight { get; private set; }
    public ParticleEffect? SweeperParticleBoth { get; private set; }
    public ParticleEffect? SweeperParticleFever { get; private set; }

    /// <summary>
    /// Turns a load with a callback into something a routine can wait for and then read; callers
    /// take a null value as missing.
    /// </summary>
    private static Answer<T?> Load<T>(string address) where T : class => new(done => ResourceService.LoadAsync(address, done));

    /// <summary>
    /// The lobby runs it on the screen manager, behind the loading screen. Without chart, looks or music there is nothing to play: that is
    /// said, and the lobby comes back. Whatever else is missing stays out.
    /// </summary>
    public IEnumerator StartRhythmGame(MiniGameRhythmBgmInfo settingInfo, MinigameRhythmOption rhythmOption, MiniGameRhythmData rhythmData,
        EventContentSeasonInfo? seasonInfo)
    {
        // Both markers are only hidden here; the positions used in play come from the preset.
        Hide(CharacterPositionObject3D);
        Hide(JudgeTargetObject3D);
        UIManager.Instance.Close<UIMinigameRhythmLobbyBase>();
        yield return ResourceService.ReleaseAllUI(static screen => screen is UIMinigameRhythmLobbyBase or UIMinigameRhythmBattle
            or UIMinigameRhythmResult or UIPopup_MinigameRhythmPause or UIMinigameRhythmVictoryBase, false);

        var looks = Load<MinigameRhythmPreset>("MiniGame/Rhythm/Preset/" + rhythmData.PresetName);
        var song = DataManager.Get<BGMData>()?.GetBGMExcel(settingInfo.Excel.Bgm);
        yield return looks;
        // Tested from left to right, so the chart is not read when the looks are missing.
        if (looks.Value == null || !TryReadChart(rhythmData.RhythmFileName) || song is not BGMExcel music || audioManager == null)
        {
            yield return GiveUp();
            yield break;
        }
        preset = looks.Value;
        UIManager.Instance.EnableSwipe = false;
        gameStart = false;
        // The player's choice, or else the first setting of the preset, or else plain defaults, so
        // notes is never null.
        var notes = preset.NoteObjectSettings.ElementAtOrDefault((int)rhythmOption.NotePresetIndex) ?? preset.NoteObjectSettings.FirstOrDefault()
            ?? new NoteObjectSetting();
        var mark = Load<MinigameUINoteComponent>("minigame/Rhythm/UIPrefab/" + notes.UINoteType);
        var effects = Load<MinigameReplaceResources>("minigame/rhythm/" + preset.ReplaceResourcePrefabName);
        yield return mark;
        yield return effects;
        // Comes before the next lines for a reason: it sets the target position at which
        // TakeEffects places the effects, and the music offset that the time manager receives.
        Initialize(settingInfo, rhythmOption, rhythmData, seasonInfo, mark.Value);
        TakeEffects(effects.Value);
        TimeManager!.Initialize(musicOffset);
        // Subscribes to static events, which would outlast this game if CoUnloadResources did not
        // raise RequestUnsubscribeEvents.
        InputHandler!.Initialize();

        var scene = ResourceService.LoadSceneAssetAsync("minigame/rhythm/" + rhythmData.ArtLevelSceneName.ToLowerInvariant(),
            SceneMode.Additive);
        // The order left, right, both, end has to match the pools in FillPools, which pairs them
        // by index.
        var figures = new[] { notes.NoteObjectLeft, notes.NoteObjectRight, notes.NoteObjectBoth, LongEndFigure }
            .Select(static name => Load<MinigameNoteObject>("character/" + name)).ToArray();
        var singer = Load<SceneObject>("character/" + preset.SpawnPlayerName);
        // The name was set by Initialize just before, from the chart's data.
        var portrait = Load<Template>("uis/03_scenario/02_character/" + CharacterSpineName);
        yield return audioManager.Initialize(music.Path);
        // The sound file is the last thing that can be missing before the stage is awaited;
        // without it the song has no clock worth starting.
        if (!audioManager.HasMusic)
        {
            yield return GiveUp();
            yield break;
        }
        yield return scene;
        if (scene.Scene is Scene stage)
            Scenes.SetActive(stage);
        // A figure may come back empty; FillPools then passes over its pool.
        foreach (var figure in figures)
            yield return figure;
        FillPools([.. figures.Select(static figure => figure.Value)], mark.Value);
        yield return singer;
        var opening = UIManager.Instance.Open<UIMinigameRhythmBattle>();
        yield return opening;
        // Without the battle screen there is nowhere to show notes or score, so this also ends the
        // attempt.
        if (opening.Value == null)
        {
            yield return GiveUp();
            yield break;
        }
        battleScreen = opening.Value;
        UIManager.CanInputLayer[InputLayer.UIOpen] = true;
        if (effects.Value != null)
        {
            battleScreen.SetHpBar(effects.Value.HpBar, false);
            battleScreen.SetFeverScreenEffect(effects.Value.FeverScreenEffect, effects.Value.FeverScreenEffectFadeOut, false);
        }
        battleScreen.ResetMinigameUI();
        yield return portrait;
        // The portrait is decoration, and the song goes on without it.
        if (portrait.Value != null)
            PlacePortrait(portrait.Value);
        // Needs battleScreen, which was assigned above; without it the method returns at once.
        SetCameraAndUIPosition();
        GenerateCharacterVisual(singer.Value);
        PrepareGame();
        // The cover goes only when camera, figures and notes are in place, so that the player does
        // not see them being set up.
        UIManager.Instance.Close<UILoading>();
        battleScreen.PlayUIStartAnimation();
        yield return new WaitRealSeconds(InitialWaitTimeForGameStart);
        StartGame();
    }

    private static void Hide(SceneObject? marker)
    {
        if (marker != null)
            marker.SetActive(false);
    }

    private IEnumerator GiveUp()
    {
        // Unloads first, which also reopens the lobby, so the message appears when that is done.
        yield return CoUnloadResources(false);
        UIManager.Instance.OpenMessagePopup("MINIGAME_RHYTHM_LOAD_FAILED");
    }

    private bool TryReadChart(string name)
    {
        // An error while reading is logged and not passed on; the caller learns of it only through
        // the result.
        try
        {
            var file = TableService.LoadBytes("RawData/Minigame/RhythmBeatmapData/" + name, ".bytes", true);
            if (file != null && ResourceService.Load<byte[]>(GameMainConfigFile.Resource) is byte[] settings)
                Chart = MinigameBeatmapData.Read(file, GameMainConfigFile.Read(settings));
        }
        catch (Exception error)
        {
            Log.Error($"The chart {name}", error);
        }
        // Judged by the notes and not by the reading, so a readable chart without notes is refused
        // as well.
        return Chart.NoteList.Count > 0;
    }

    /// <summary>
    /// Copies song, options and chart data into the fields that play and screens read. It needs the
    /// preset to be loaded; without a mark the sprite names and colours stay empty.
    /// </summary>
    public void Initialize(MiniGameRhythmBgmInfo stageInfo, MinigameRhythmOption option, MiniGameRhythmData data,
        EventContentSeasonInfo? seasonInfo, MinigameUINoteComponent? mark)
    {
        BgmInfo = stageInfo;
        MusicTitle = ScreenLooks.Localize(stageInfo.Excel.BgmNameText);
        MusicLength = stageInfo.Excel.BgmLength;
        MusicBPM = stageInfo.Excel.Bpm;
        AlbumCoverPath = stageInfo.Excel.StageSelectImagePath;
        // The season's event takes precedence over the one named by the song.
        EventContentId = seasonInfo?.EventContentId ?? stageInfo.Excel.EventContentId;
        // An absent or empty name both lead to the usual victory screen.
        VictoryUIPrefabName = seasonInfo?.MinigameVictoryPrefabName is { Length: > 0 } name ? name : UsualVictory;

        autoPlay = option.AutoPlayOn;
        // The option counts in tenths: 35 gives a speed of 3.5.
        initialGlobalSpeed = option.NoteSpeed / 10f;
        // The option counts in sixtieths of a second: 6 shifts the music by 0.1 seconds.
        musicOffset = option.OffsetLevel / 60f;
        isUINoteFlip = option.NotePresetIndex == MinigameNoteColor.Set2;
        // The option has to lie between 0 and 2, as noteScales has no more entries.
        NoteScaleValue = noteScales[(int)option.NoteScaleOption];
        FeverOn = option.FeverOn == ToggleValue.On;
        SoundEffectOn = option.SoundEffectOn == ToggleValue.On;
        uiNoteNameArray = mark?.SpriteNameArray ?? [];
        longNoteColorArray = mark?.LongNoteColorArray ?? [];

        GameDifficulty = data.StageDifficulty;
        GameDifficultyText = RhythmLooks.NameOf(data.StageDifficulty);
        IsSpecial = data.IsSpecial;
        UniqueId = data.UniqueId;
        MaxHPValue = data.MaxHp;
        MaxHPScore = data.MaxHpScore;
        HPDeductValue = data.MissDamage;
        HPRestoreValue = data.CriticalHPRestoreValue;
        feverMultiplierValueFromExcel = data.FeverScoreRate;
        feverAddValueCritical = data.FeverCriticalRate;
        feverAddValueAttack = data.FeverAttackRate;
        // The rate is in thousandths of a point: 7000 gives 7, against the fixed 10 of a critical
        // hit.
        AttackScoreValue = (int)(data.AttackScoreRate / 1000);
        // Multiplies before it divides, because dividing whole numbers first could round the share
        // down to zero.
        noteMaxScore = data.MaxScore * data.NoteScoreRate / BasisPoint.Multiplier;
        comboMaxScore = data.MaxScore * data.ComboScoreRate / BasisPoint.Multiplier;
        CharacterSpineName = data.ComboImagePath;

        // Replaces the default windows by those of the preset, Attack first, as JudgeTiming
        // expects.
        judgeValues[0] = preset.JudgeValuesAttack;
        judgeValues[1] = preset.JudgeValuesCritical;
        JudgeTargetObject3DPosition = preset.TargetGuidePosition;
        UiNoteOffset.Y = preset.UINoteOffset;
    }

    private void TakeEffects(MinigameReplaceResources? effects)
    {
        if (effects == null)
            return;
        SweeperParticleLeft = Place(effects.SweeperParticleLeft);
        SweeperParticleRight = Place(effects.SweeperParticleRight);
        SweeperParticleBoth = Place(effects.SweeperParticleBoth);
        SweeperParticleFever = Place(effects.SweeperParticleFever);

        // Copies a template to the target position under this object; a missing template gives
        // null, and that effect stays out.
        ParticleEffect? Place(ParticleEffect? template)
        {
            if (template == null)
                return null;
            var effect = SceneObject.Instantiate(template, Transform);
            effect.Transform.Position = JudgeTargetObject3DPosition;
            return effect;
        }
    }

    private void FillPools(MinigameNoteObject?[] figures, MinigameUINoteComponent? mark)
    {
        NoteMark = mark;
        // Same order as the figures loaded in StartRhythmGame: left, right, both, end.
        MiniGameNotePool[] pools = [LeftNotePool, RightNotePool, BothNotePool, LongNoteEndNotePool];
        for (var i = 0; i < pools.Length; i++)
        {
            if (figures[i] is not MinigameNoteObject figure || figure == null)
                continue;
            // Set on the template before the pool is filled from it, because each note makes its
            // own mark from this field.
            figure.UIResource = mark;
            pools[i].Initialize(figure, pools[i] == LongNoteEndNotePool ? EndMarks : FiguresOfALane, SceneObject);
        }
    }

    /// <summary>A student looks in at every hundredth hit.</summary>
    private void PlacePortrait(Template portrait)
    {
        cutIn = portrait.Create(battleScreen!.SpinePosTransform);
        cutIn.GetComponent<PortraitSpineCharacter>()?.SetExSkillShader();
        // Ties the portrait's drawing order to a widget of the battle screen, where the component
        // for it exists.
        if (cutIn.GetComponent<UIViewRenderQueueOrder>() is UIViewRenderQueueOrder order)
            order.TargetWidget = battleScreen.HundredthSpriteRenderQueueTarget;
    }

    // Where everybody stands.

    private const float NearestShown = 0.55f, UsualNear = 0.1f;
    /// <summary>
    /// Width divided by height. Windows beyond either limit are treated as if they had the limit's
    /// shape.
    /// </summary>
    private const float WidestAspect = 2.1666667f, NarrowestAspect = 1.3333333f, ReferenceAspect = 2.0555556f;

    /// <summary>
    /// Has to run again whenever the window changes shape. It starts from the preset each time and
    /// not from the current position, so repeated calls do not add up.
    /// </summary>
    public void SetCameraAndUIPosition()
    {
        if (battleScreen == null || UIManager.Instance.GameCamera is not Camera camera || camera == null)
            return;
        camera.Clear = CameraClear.Sky;
        camera.Transform.Rotation = preset.CameraRotation;
        if (camera.GetComponent<GroundCamera>() is GroundCamera ground && ground.Target != null)
            ground.Target.Transform.Position = new Vector3(-0.83f, 0, 13.09f);
        // The distance to where it looks at the ground grows as the window gets narrower.
        var forward = Vector3.Transform(Vector3.UnitZ, preset.CameraRotation);
        // The length of the line of sight down to the ground: a height of 10 and a forward.Y of
        // -0.5 give 20. The camera has to be tilted, as a level view would divide by zero.
        var reach = MathF.Abs(preset.CameraPosition.Y / forward.Y) * forward.Length();
        // With a reach of 20, an aspect of 1.3333 gives about 30.8 and one of 2.1667 about 19.
        var far = reach * ReferenceAspect / Math.Clamp(camera.Aspect, NarrowestAspect, WidestAspect);
        // Moves back along the line of sight, so the same point on the ground stays in the centre:
        // 30.8 - 20 is 10.8 further away.
        camera.Transform.Position = preset.CameraPosition - forward * (far - reach);
        // Roofs on this side of the way would hide it.
        camera.Near = far * NearestShown;
        // Drops a placement that is still waiting, so that only the newest camera position counts.
        StopRoutine(placing);
        placing = UIManager.Instance.StartRoutine(PlaceTarget(camera, battleScreen));
    }

    /// <summary>Once the cameras of this frame have settled.</summary>
    private IEnumerator PlaceTarget(Camera camera, UIMinigameRhythmBattle screen)
    {
        yield return WaitEndOfFrame.Instance;
        // The routine runs on the screen manager and can outlive both this object and the screen.
        if (this == null || screen == null)
            yield break;
        // Projected and shifted in the same way as the notes' marks, so a mark meets the target
        // when its note does.
        screen.JudgeTargetObject2D.Position = UIService.WorldToUIPoint(JudgeTargetObject3DPosition, camera);
        screen.JudgeTargetObject2D.LocalPosition += UiNoteOffset;
    }

    /// <summary>
    /// Without a template the song is played with no figure; the animation code accepts a missing
    /// animator.
    /// </summary>
    public void GenerateCharacterVisual(SceneObject? template)
    {
        if (template == null)
            return;
        character = SceneObject.Instantiate(template);
        character.Transform.Position = preset.PlayerCharacterPosition;
        characterAnimator = character.GetComponentInChildren<Animator>();
    }

    // Out of it.

    /// <summary>The same song from its beginning, with everything that is loaded.</summary>
    public IEnumerator Restart()
    {
        BGMPlayer.Instance.Stop();
        var opening = UIManager.Instance.Open<UIMinigameRhythmBattle>();
        yield return opening;
        // The screen is opened anew, so the field has to take the new answer before PrepareGame
        // runs.
        battleScreen = opening.Value;
        UIManager.CanInputLayer[InputLayer.UIOpen] = true;
        // Initialize is not repeated: options, score limits and looks still hold from the first
        // start.
        PrepareGame();
        yield return new WaitRealSeconds(InitialWaitTimeForGameStart);
        StartGame();
    }

    public static void CloseUIs()
    {
        UIManager.Instance.Close<UILoading>();
        UIManager.Instance.Close<UIMinigameRhythmBattle>();
        UIManager.Instance.Close<UIMinigameRhythmVictoryBase>();
    }

    /// <summary>
    /// Also of a song that is half loaded. The way to the title has a cover of its own, and opens no lobby; everybody else is led back
    /// there.
    /// </summary>
    public IEnumerator CoUnloadResources(bool toTitleScreen)
    {
        // Holds input back over all the waits below and lets go when the routine ends.
        using var hold = InputProtecter.Hold(InputLayer.BattleUnLoad);
        // The flags fall before the first wait, so that frames passing meanwhile no longer count
        // as play.
        IsStarted = false;
        IsPlaying = false;
        gameStart = false;
        KeyFingers.IsOn = false;
        audioManager?.StopAudio();
        // Reaches only this object's routines. StartRhythmGame runs on the screen manager, so a
        // GiveUp waiting for this method goes on.
        StopAllRoutines();
        // A song that failed while loading still has its cover, and a second one is not opened.
        if (!toTitleScreen && !UIManager.Instance.IsOpened<UILoading>())
            yield return UIManager.Instance.CoOpenLoadingUIWithFadeOut(null, null);
        audioManager?.UnloadNativeAudioSource();
        ResourceService.ClearAddressLoadedSceneHandles();
        MediaService.ClearMediaResources();
        // Listeners remove themselves from the static events here, while the objects they belong
        // to still exist.
        RequestUnsubscribeEvents?.Invoke();
        if (!toTitleScreen)
            yield return UIManager.Instance.Open<UIMinigameRhythmLobbyBase>();
        // Closes the cover only after the lobby has been opened beneath it, so no bare stage shows
        // in between.
        CloseUIs();
        Clear();
        UIManager.Instance.EnableSwipe = true;
    }

    private void Clear()
    {
        foreach (var pool in new[] { LongNoteEndNotePool, LeftNotePool, RightNotePool, BothNotePool })
            pool.Clear(0);
        ForgetGuests();
        if (battleScreen != null)
            battleScreen.UnloadUIResources();
        // Marks are made under the battle screen and not under their figures, so they are
        // destroyed separately. Some may be gone already.
        foreach (var mark in UINoteObjectList)
            if (mark != null)
                Destroy(mark.SceneObject);
        UINoteObjectList.Clear();
        // Otherwise a later change of the window would move the camera for a stage that no longer
        // exists.
        UIManager.Instance.OnScreenConfigChanged -= SetCameraAndUIPosition;
        // The camera is shared with the rest of the game, so the sky, the near limit and the
        // position set for the song are taken back.
        if (UIManager.Instance.GameCamera is Camera camera && camera != null)
        {
            camera.Clear = CameraClear.Color;
            camera.Near = UsualNear;
            camera.Transform.LocalPosition = Vector3.Zero;
            camera.Transform.LocalRotation = Quaternion.Identity;
        }
        if (cutIn != null)
            Destroy(cutIn);
        if (character != null)
            Destroy(character);
        Release();
    }
}
