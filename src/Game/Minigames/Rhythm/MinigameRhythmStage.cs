/*
 * Loads the scene, figures, effects and singer of a song, lends figures to the notes while it
 * runs, and puts things away in Clear. CoLoad comes first: it stores the preset and fills the four
 * pools that everything else draws on. Dress and SetCameraAndUIPosition then fit the battle screen
 * and the camera to it. During play MinigameRhythmNotes calls Paint for each new record,
 * GetNoteObject when a note comes into sight, and ShowHit and ReturnObject when it is judged.
 * Whatever fails to load stays null, and the methods here work around it.
 */
using System.Collections;
using System.Numerics;

namespace Zorv.Minigames;

/// <summary>What a song brings with it and takes away again: its place, the people that walk there, the singer, and how hits look.</summary>
public sealed class MinigameRhythmStage(MinigameRhythmLogicManager game)
{
    private const string LongEndFigure = "rg_sweeper_razodida_taser_longenddummy";
    /// <summary>
    /// The end-mark pool serves the ends and ticks of all lanes, while each other pool serves one
    /// lane value.
    /// </summary>
    private const int EndMarks = 20, FiguresOfALane = 10;
    private const float NearestShown = 0.55f, UsualNear = 0.1f;
    /// <summary>
    /// Width divided by height. Windows beyond the first two are treated as if they had that limit;
    /// at the third the camera stands exactly where the preset puts it.
    /// </summary>
    private const float WidestAspect = 2.1666667f, NarrowestAspect = 1.3333333f, ReferenceAspect = 2.0555556f;

    private MinigameRhythmPreset preset = new();
    private MinigameReplaceResources? looks;
    /// <summary>
    /// Kept from CoLoad until Dress, which needs the screen to place it.
    /// </summary>
    private Template? portrait;
    private SceneObject? character, cutIn;
    /// <summary>
    /// Held so that a later camera change can stop a placement that is still waiting.
    /// </summary>
    private Routine? placing;

    /// <summary>From a note's feet to its mark, in interface units.</summary>
    public Vector3 UiNoteOffset => new(0, preset.UINoteOffset, 0);

    public Vector3 JudgeTargetObject3DPosition => preset.TargetGuidePosition;

    /// <summary>None when the figure couldn't be loaded.</summary>
    public MinigameRhythmSinger? Singer { get; private set; }

    /// <summary>From which each figure makes its own.</summary>
    public MinigameUINoteComponent? NoteMark { get; private set; }

    /// <summary>Figures that the stage's script sends: each takes the place of the next note.</summary>
    public Queue<MinigameNoteObject> AdditionalNoteQueue { get; } = [];

    /// <summary>All marks that figures have made; they go with the song.</summary>
    public List<MinigameUINoteComponent> UINoteObjectList { get; } = [];

    public MiniGameNotePool LongNoteEndNotePool { get; } = new();
    public MiniGameNotePool LeftNotePool { get; } = new();
    public MiniGameNotePool RightNotePool { get; } = new();
    public MiniGameNotePool BothNotePool { get; } = new();

    /// <summary>The hit that was shown last.</summary>
    public ParticleEffect? SweeperParticle { get; private set; }
    public ParticleEffect? SweeperParticleLeft { get; private set; }
    public ParticleEffect? SweeperParticleRight { get; private set; }
    public ParticleEffect? SweeperParticleBoth { get; private set; }
    public ParticleEffect? SweeperParticleFever { get; private set; }

    private static Answer<T?> Load<T>(string address) where T : class => new(done => ResourceService.LoadAsync(address, done));

    /// <summary>Everything is asked for together. What doesn't come stays out.</summary>
    public IEnumerator CoLoad(MinigameRhythmPreset given, MiniGameRhythmData chart, MinigameNoteColor colors)
    {
        preset = given;
        // A preset without a set for this colour falls back on its first, and one with no sets at
        // all on blank names.
        var notes = preset.NoteObjectSettings.ElementAtOrDefault((int)colors) ?? preset.NoteObjectSettings.FirstOrDefault() ?? new();
        var marks = Load<MinigameUINoteComponent>("minigame/Rhythm/UIPrefab/" + notes.UINoteType);
        var effects = Load<MinigameReplaceResources>("minigame/rhythm/" + preset.ReplaceResourcePrefabName);
        var place = ResourceService.LoadSceneAssetAsync("minigame/rhythm/" + chart.ArtLevelSceneName.ToLowerInvariant(), SceneMode.Additive);
        // The order must match the pools in FillPools: left, right, both, long end.
        var figures = new[] { notes.NoteObjectLeft, notes.NoteObjectRight, notes.NoteObjectBoth, LongEndFigure }
            .Select(static name => Load<MinigameNoteObject>("character/" + name)).ToArray();
        var singer = Load<SceneObject>("character/" + preset.SpawnPlayerName);
        var guest = Load<Template>("uis/03_scenario/02_character/" + game.Setting.CharacterSpineName);
        // All requests are already under way, so waiting for them in turn takes about as long as
        // the slowest, not the sum.
        yield return marks;
        yield return effects;
        yield return place;
        foreach (var figure in figures)
            yield return figure;
        yield return singer;
        yield return guest;
        // The song may have been left meanwhile.
        if (game == null)
            yield break;
        if (place.Scene is Scene stage)
            Scenes.SetActive(stage);
        // These fields go first: TakeEffects reads looks, and FillPools hands NoteMark to the
        // figures.
        NoteMark = marks.Value;
        looks = effects.Value;
        portrait = guest.Value;
        TakeEffects();
        FillPools([.. figures.Select(static figure => figure.Value)]);
        GenerateCharacterVisual(singer.Value);
    }

    private void TakeEffects()
    {
        // The four effects then stay null, and ShowHit plays nothing.
        if (looks == null)
            return;
        SweeperParticleLeft = Place(looks.SweeperParticleLeft);
        SweeperParticleRight = Place(looks.SweeperParticleRight);
        SweeperParticleBoth = Place(looks.SweeperParticleBoth);
        SweeperParticleFever = Place(looks.SweeperParticleFever);

        ParticleEffect? Place(ParticleEffect? template)
        {
            if (template == null)
                return null;
            var effect = SceneObject.Instantiate(template, game.Transform);
            effect.Transform.Position = JudgeTargetObject3DPosition;
            return effect;
        }
    }

    private void FillPools(MinigameNoteObject?[] figures)
    {
        MiniGameNotePool[] pools = [LeftNotePool, RightNotePool, BothNotePool, LongNoteEndNotePool];
        for (var i = 0; i < pools.Length; i++)
        {
            // A figure that didn't come leaves only its own pool unfilled; the other lanes still
            // get theirs.
            if (figures[i] is not MinigameNoteObject figure || figure == null)
                continue;
            // Set on the template before the pool receives it, as figures need it to make their
            // marks.
            figure.UIResource = NoteMark;
            pools[i].Initialize(figure, pools[i] == LongNoteEndNotePool ? EndMarks : FiguresOfALane, game.SceneObject);
        }
    }

    private void GenerateCharacterVisual(SceneObject? template)
    {
        if (template == null)
            return;
        character = SceneObject.Instantiate(template);
        character.Transform.Position = preset.PlayerCharacterPosition;
        // A figure without an Animator still stands on the stage, but there is no Singer to answer
        // the notes.
        Singer = character.GetComponentInChildren<Animator>() is Animator animator ? new(animator) : null;
    }

    /// <summary>Its own life bar, its fever, and the student that looks in at every hundredth hit.</summary>
    public void Dress(UIMinigameRhythmBattle screen)
    {
        if (looks != null)
        {
            screen.SetHpBar(looks.HpBar, false);
            screen.SetFeverScreenEffect(looks.FeverScreenEffect, looks.FeverScreenEffectFadeOut, false);
        }
        // Needed with or without looks of its own, so it stands outside the check.
        screen.ResetMinigameUI();
        if (portrait == null)
            return;
        cutIn = portrait.Create(screen.SpinePosTransform);
        cutIn.GetComponent<PortraitSpineCharacter>()?.SetExSkillShader();
        if (cutIn.GetComponent<UIViewRenderQueueOrder>() is UIViewRenderQueueOrder order)
            order.TargetWidget = screen.HundredthSpriteRenderQueueTarget;
    }

    // Where it is seen from.

    public void SetCameraAndUIPosition()
    {
        // Without a screen or camera nothing is changed, so the call has to come again once both
        // exist.
        if (game.BattleScreen is not UIMinigameRhythmBattle screen || screen == null
            || UIManager.Instance.GameCamera is not Camera camera || camera == null)
            return;
        camera.Clear = CameraClear.Sky;
        camera.Transform.Rotation = preset.CameraRotation;
        if (camera.GetComponent<GroundCamera>() is GroundCamera ground && ground.Target != null)
            ground.Target.Transform.Position = new Vector3(-0.83f, 0, 13.09f);
        // The distance to where it looks at the ground grows as the window gets narrower.
        var forward = Vector3.Transform(Vector3.UnitZ, preset.CameraRotation);
        // Distance along the view to the ground at height 0: a camera at height 6 whose forward.Y
        // is -0.6 has a reach of 10. The preset's rotation must tilt the view, since forward.Y
        // divides.
        var reach = MathF.Abs(preset.CameraPosition.Y / forward.Y) * forward.Length();
        // With a reach of 10, a 16:9 window gives about 11.56, so the camera moves back by 1.56.
        // At the widest aspect it is about 9.49, and the camera moves nearer by 0.51.
        var far = reach * ReferenceAspect / Math.Clamp(camera.Aspect, NarrowestAspect, WidestAspect);
        camera.Transform.Position = preset.CameraPosition - forward * (far - reach);
        // Roofs on this side of the way would hide it.
        camera.Near = far * NearestShown;
        // Only the latest call may place the target; an older one would work from a camera
        // position that no longer holds.
        UIManager.Instance.StopRoutine(placing);
        placing = UIManager.Instance.StartRoutine(PlaceTarget(camera, screen));
    }

    /// <summary>Once the cameras of this frame have settled.</summary>
    private IEnumerator PlaceTarget(Camera camera, UIMinigameRhythmBattle screen)
    {
        yield return WaitEndOfFrame.Instance;
        if (game == null || screen == null)
            yield break;
        // Position has to be set before the offset is added, or it would overwrite it. The offset
        // is the one that lies between a note's feet and its mark, so target and marks line up.
        screen.JudgeTargetObject2D.Position = UIService.WorldToUIPoint(JudgeTargetObject3DPosition, camera);
        screen.JudgeTargetObject2D.LocalPosition += UiNoteOffset;
    }

    // Figures and their marks.

    public void Paint(MinigameNoteObjectData note)
    {
        var line = (int)note.LinePosition;
        note.Set2DUINoteInfo(NoteMark?.SpriteNameArray.ElementAtOrDefault(line + (note.IsFlick ? 3 : 0)) ?? "",
            NoteMark?.LongNoteColorArray.ElementAtOrDefault(line) ?? default, game.Setting.NoteScaleValue, game.Setting.IsUINoteFlip);
    }

    /// <summary>
    /// Asked both when a figure is lent and when it comes back, so a note's line, tick and end
    /// flags mustn't change in between, or the figure would land in the wrong pool.
    /// </summary>
    private MiniGameNotePool PoolOf(MinigameNoteObjectData note) => note.IsLongnoteEndMark || note.IsTick ? LongNoteEndNotePool
        : note.LinePosition switch
        {
            NoteLine.Left => LeftNotePool,
            NoteLine.Right => RightNotePool,
            _ => BothNotePool,
        };

    /// <summary>Null when the figure couldn't be loaded: the note counts all the same.</summary>
    public MinigameNoteObject? GetNoteObject(MinigameNoteObjectData data, int index)
    {
        // A waiting guest goes before the pool, whatever the note's lane or kind.
        if (!AdditionalNoteQueue.TryDequeue(out var figure))
            figure = PoolOf(data).GetObject();
        if (figure == null)
            return null;
        figure.SceneObject.SetActive(true);
        MiniGameNotePool.Rest(figure, false);
        // Record and figure point at each other while the note is in play; ReturnObject cuts both
        // links.
        data.Instance = figure;
        figure.Data = data;
        figure.IsActive = true;
        figure.Initialize(index);
        return figure;
    }

    /// <summary>
    /// Harmless to repeat: the first call clears Instance, so a second finds no figure and stops.
    /// GenerateNoteData relies on this when it returns every note of the last try, judged or not.
    /// </summary>
    public void ReturnObject(MinigameNoteObjectData note)
    {
        var figure = note.Instance;
        note.Instance = null;
        if (figure == null)
            return;
        figure.Data = null;
        figure.IsActive = false;
        // Guests come from no pool, so they are destroyed, and their mark is sent away first.
        if (figure.IsAdditionalEnemy)
        {
            figure.SendUINoteAway();
            EngineObject.Destroy(figure.SceneObject);
        }
        else
            PoolOf(note).AddObject(figure);
    }

    /// <summary>
    /// Guests still in the queue have no note yet, so ReturnObject can't reach them.
    /// </summary>
    public void ForgetGuests()
    {
        while (AdditionalNoteQueue.TryDequeue(out var guest))
            if (guest != null)
                EngineObject.Destroy(guest.SceneObject);
    }

    public void ShowHit(JudgeGrade grade, MinigameNoteObjectData note, bool isFever)
    {
        // A flip swaps the sides: a left note shows the left effect, a flipped left note the right
        // one, and a flipped right note the left one. Notes for both hands ignore it.
        SweeperParticle = note.LinePosition == NoteLine.Both ? SweeperParticleBoth
            : note.LinePosition == NoteLine.Left != note.IsFlip ? SweeperParticleLeft : SweeperParticleRight;
        // By now a miss has set SweeperParticle to its lane's effect; it just isn't played.
        if (grade == JudgeGrade.Miss)
            return;
        // Fever replaces the lane's effect only if the stage brought one of its own.
        if (isFever && SweeperParticleFever != null)
            SweeperParticle = SweeperParticleFever;
        if (SweeperParticle != null)
            SweeperParticle.Play();
    }

    /// <summary>The song is left.</summary>
    public void Clear()
    {
        foreach (var pool in new[] { LongNoteEndNotePool, LeftNotePool, RightNotePool, BothNotePool })
            pool.Clear(0);
        ForgetGuests();
        foreach (var made in UINoteObjectList)
            if (made != null)
                EngineObject.Destroy(made.SceneObject);
        UINoteObjectList.Clear();
        // The game camera outlives the song, so the sky, near plane, position and rotation set for
        // the stage are put back to usual values.
        if (UIManager.Instance.GameCamera is Camera camera && camera != null)
        {
            camera.Clear = CameraClear.Color;
            camera.Near = UsualNear;
            camera.Transform.LocalPosition = Vector3.Zero;
            camera.Transform.LocalRotation = Quaternion.Identity;
        }
        // Either may be null: the singer if it didn't load, the cut-in also if Dress never ran.
        foreach (var made in new[] { cutIn, character })
            if (made != null)
                EngineObject.Destroy(made);
    }
}
