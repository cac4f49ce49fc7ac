/*
 * Holds lookup tables from animator states, logic effects, skill slots and battle events to sounds
 * and lines, and picks one at random when such a thing happens. Initialize starts the builds, and
 * each table is set by a callback when its build is done, so a lookup may still find null and then
 * nothing plays. Animation sounds, animation lines and common battle lines go straight to the
 * character's players. Skill lines and the OnTSS line are queued in BattleVoiceController, which
 * plays them in its next Update.
 */
using System.Collections;

namespace Zorv.Assets;

/// <summary>The sounds of one animator state.</summary>
public sealed class AnimatorStateAudioInfo
{
    public List<AudioPlayInfo> AudioPlayInfos { get; init; } = [];

    /// <summary>
    /// False when PickRandom finds nothing, and info is then null; callers may use it only after
    /// true.
    /// </summary>
    public bool TryGetRandomAudioPlayInfo(out AudioPlayInfo? info) => (info = AudioService.PickRandom(AudioPlayInfos)) != null;

    /// <summary>Where memory is short.</summary>
    public void ReleaseAddressble()
    {
        // On other devices the sounds stay loaded, so calling this has no effect there.
        if (!GameMain.IsLowMemoryDevice)
            return;
        foreach (var info in AudioPlayInfos)
            ResourceService.Release(info.AddressKey ?? "");
    }
}

/// <summary>The voices of one animator state.</summary>
public sealed class AnimatorStateVoiceInfo
{
    public List<VoicePlayInfo> VoicePlayInfos { get; init; } = [];

    public bool TryGetRandomVoicePlayInfo(out VoicePlayInfo? info) => (info = AudioService.PickRandom(VoicePlayInfos)) != null;
}

/// <summary>
/// Turns what happens to a battle character into sounds and lines. Its tables fill while the battle begins; until then it is silent.
/// </summary>
public class EntityAudioController : Behaviour
{
    [Authored] public AudioPlayer? AudioPlayer { get; set; }
    [Authored] public VoicePlayer? VoicePlayer { get; set; }

    /// <summary>
    /// Keyed by the hash of the animator state's name; null until its build has called back.
    /// </summary>
    public Dictionary<uint, AnimatorStateAudioInfo>? AnimatorStateAudioTable { get; protected set; }
    public Dictionary<uint, AnimatorStateVoiceInfo>? AnimatorStateVoiceTable { get; protected set; }

    /// <summary>For a character that has changed its form.</summary>
    public Dictionary<uint, AnimatorStateAudioInfo>? FormAnimatorStateAudioTable { get; private set; }
    public Dictionary<uint, AnimatorStateVoiceInfo>? FormAnimatorStateVoiceTable { get; private set; }
    /// <summary>
    /// Read by BattleVoiceController when an effect hits this character, by the hash of the
    /// effect's name. The self table serves when the character is its own attacker, this one
    /// otherwise.
    /// </summary>
    public Dictionary<uint, List<VoicePlayInfo>>? LogicEffectVoices { get; private set; }
    public Dictionary<uint, List<VoicePlayInfo>>? LogicEffectSelfVoices { get; private set; }
    /// <summary>
    /// Keyed by the slot's name as text, so renaming a SkillSlot value also changes the key that is
    /// looked up.
    /// </summary>
    public Dictionary<string, List<VoicePlayInfo>>? SkillUseVoices { get; private set; }
    public Dictionary<VoiceEvent, List<VoicePlayInfo>>? BattleCommonVoices { get; private set; }
    public VoicePlayInfo? TSSVoicePlayInfo { get; private set; }

    public IAudioEntity? Entity { get; private set; }

    protected override void OnStart() => Initialize();

    protected override void OnDestroy() => ReleaseAddressable();

    public virtual void Initialize()
    {
        Entity = GetComponent<IAudioEntity>();
        // The first controller name serves the normal form and a second the changed form; further
        // ones are not used. Without names no build is started, not even for the tables that do
        // not depend on them.
        if (Entity?.ControllerNames is not [var first, ..] names)
            return;
        Run(AudioService.CreateAnimatorAudioTable(first, table => AnimatorStateAudioTable = table));
        Run(AudioService.CreateAnimatorVoiceTable(first, table => AnimatorStateVoiceTable = table));
        if (names.Count > 1)
        {
            Run(AudioService.CreateAnimatorAudioTable(names[1], table => FormAnimatorStateAudioTable = table));
            Run(AudioService.CreateAnimatorVoiceTable(names[1], table => FormAnimatorStateVoiceTable = table));
        }
        Run(AudioService.CreateLogicEffectVoiceTable(SceneObject, false, table => LogicEffectVoices = table));
        Run(AudioService.CreateLogicEffectVoiceTable(SceneObject, true, table => LogicEffectSelfVoices = table));
        Run(AudioService.CreateSkillUseVoiceTable(SceneObject, table => SkillUseVoices = table));
        Run(AudioService.CreateBattleCommonVoiceTable(SceneObject, table => BattleCommonVoices = table));
        AudioService.CreateCommonVoicePlayInfo(VoiceEvent.OnTSA, Name, info => TSSVoicePlayInfo = info);
    }

    /// <summary>On a host of its own, so that a build goes on when the figure leaves.</summary>
    protected static void Run(IEnumerator build) => SoundManager.Instance.StartRoutine(build);

    /// <summary>
    /// Covers both forms. The tables themselves stay, and their entries can still be looked up
    /// afterwards.
    /// </summary>
    public virtual void ReleaseAddressable()
    {
        foreach (var info in (AnimatorStateAudioTable?.Values ?? Enumerable.Empty<AnimatorStateAudioInfo>())
            .Concat(FormAnimatorStateAudioTable?.Values ?? Enumerable.Empty<AnimatorStateAudioInfo>()))
            info.ReleaseAddressble();
    }

    public virtual void OnPlayAnimation(string? stateNameWithPrefix, bool IsFormConversed)
    {
        if (string.IsNullOrEmpty(stateNameWithPrefix))
            return;
        // There is no falling back: a changed form whose tables are missing stays silent and does
        // not borrow the normal form's sounds.
        if (IsFormConversed)
            OnPlayAnimation(stateNameWithPrefix, FormAnimatorStateAudioTable, FormAnimatorStateVoiceTable);
        else
            OnPlayAnimation(stateNameWithPrefix, AnimatorStateAudioTable, AnimatorStateVoiceTable);
    }

    public virtual void OnPlayAnimation(string stateNameWithPrefix, Dictionary<uint, AnimatorStateAudioInfo>? audioTable,
        Dictionary<uint, AnimatorStateVoiceInfo>? voiceTable)
    {
        // The name is hashed as it stands, so it has to carry the same prefix as the names behind
        // the table's keys.
        var key = XXHashService.CalculateHash(stateNameWithPrefix);
        if (AudioPlayer is AudioPlayer effects && audioTable?.GetValueOrDefault(key) is AnimatorStateAudioInfo sounds
            && sounds.TryGetRandomAudioPlayInfo(out var sound))
            effects.PlayByAudioPlayInfo(sound!);
        // Only lines are kept to the player's side; the sound effects above play for both sides.
        // The line does not pass through BattleVoiceController's queue, so its choice by priority
        // does not apply.
        if (VoicePlayer is VoicePlayer speaker && IsPlayerCharacter() && voiceTable?.GetValueOrDefault(key) is AnimatorStateVoiceInfo voices
            && voices.TryGetRandomVoicePlayInfo(out var voice))
            speaker.PlayVoice(voice!);
    }

    public void PlayVoiceBySkillUse(SkillSlot skillSlot)
    {
        // The queue keeps one line per character and the lower number wins: with 3 waiting, a 5 is
        // dropped, while another 3 takes its place.
        if (IsPlayerCharacter() && AudioService.PickRandom(SkillUseVoices?.GetValueOrDefault(skillSlot.ToString())) is VoicePlayInfo line)
            BattleVoiceController.Instance.AddPlayList(this, line);
    }

    public void OnTSS()
    {
        if (TSSVoicePlayInfo != null)
            BattleVoiceController.Instance.AddPlayList(this, TSSVoicePlayInfo);
    }

    /// <summary>At once, with the event's own chance.</summary>
    public void PlayBattleCommonVoice(VoiceEvent voiceEvent)
    {
        // The tests go from the player and a line with a loaded clip to the side and last the
        // chance. Rate counts in ten-thousandths: the draw runs from 0 to 9999, so 2500 lets about
        // one call in four through, 0 none and 10000 all.
        if (VoicePlayer is not VoicePlayer player
            || AudioService.PickRandom(BattleCommonVoices?.GetValueOrDefault(voiceEvent)) is not { SoundClip: not null } line
            || !IsPlayerCharacter() || DataManager.Get<AudioData>()?.GetVoiceCommon(voiceEvent, out var row) != true
            || Random.Shared.Next(10000) >= row.Rate)
            return;
        if (player.CanPlay(line))
            player.PlayVoice(line);
    }

    /// <summary>
    /// A figure without an IAudioEntity counts as the player's, so a missing component does not
    /// silence its lines by this test.
    /// </summary>
    public virtual bool IsPlayerCharacter() => Entity?.IsPlayerSide ?? true;

    public void AllStopImmediate()
    {
        if (VoicePlayer != null)
            VoicePlayer.StopImmediate();
        if (AudioPlayer != null)
            AudioPlayer.StopImmediate();
    }
}
