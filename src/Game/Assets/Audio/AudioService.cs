/*
 * Turns rows of the sound and voice tables into play infos with loaded clips, and stops, pauses or
 * re-pitches the sources of the scenes together. Loads answer through callbacks, with null for a
 * failure. The table builders are routines: Together runs one build per state or row side by side,
 * Gather waits inside each build for its loads, and the results land in a table that the caller
 * gets only after the last build. Routines started here run on SoundManager, since a static class
 * has none of its own.
 */
using System.Collections;

namespace Zorv.Assets;

/// <summary>Finds the clips behind the sound and voice tables. Every load reports once, also when it fails.</summary>
public static class AudioService
{
    private const string Voices = "Audio/VOC_JP/JP_", Effects = "Audio/SFX_Common/";

    /// <summary>
    /// Only events listed here reach the table of CreateBattleCommonVoiceTable.
    /// </summary>
    private static readonly VoiceEvent[] BattleEvents =
        [VoiceEvent.BattleBlock, VoiceEvent.BattleCover, VoiceEvent.BattleMiss, VoiceEvent.BattleMove,
            VoiceEvent.BattleMoveToForamtionBeacon];

    public static T? PickRandom<T>(IReadOnlyList<T>? list) where T : class =>
        list is { Count: > 0 } ? list[Random.Shared.Next(list.Count)] : null;

    // All sources of the scenes at once, but for music.

    private static IEnumerable<SoundSource> OtherSources => Scenes.FindAll<SoundSource>()
        .Where(static source => source.SceneObject.Tag != EXSKillBGMController.AudioSourceTag
            && BGMPlayer.Instance.AudioSources?.Contains(source) != true);

    public static void AllStopAudioSources()
    {
        // An AudioSourceObject that was playing sees in its own routine that its source has ended,
        // and resets itself.
        foreach (var source in OtherSources)
            source.Stop();
    }

    public static void AllPauseAudioSources(bool pause, bool includExSkillBgm)
    {
        // OtherSources leaves out sources with the EX skill tag, so their music has to be paused
        // or resumed through its player.
        if (includExSkillBgm)
            BGMPlayer.Instance.PauseExSkillBGM(pause);
        foreach (var source in OtherSources)
        {
            // A paused source still counts as under way for the players in AudioSourceBase, so its
            // sound is not reset and can go on after Resume.
            if (pause)
                source.Pause();
            else
                source.Resume();
        }
    }

    /// <summary>Interface sounds, dialogs and cut-in voices keep their own.</summary>
    public static void SetAllPitchAudioSources(float pitch)
    {
        var sound = SoundManager.Instance;
        // The sources are looked up anew at each call, so one created after it does not get this
        // pitch. Those skipped keep the pitch they had.
        foreach (var source in OtherSources)
            if (source != sound.DefaultBGMSource && !source.Name.Contains("DefaultVoiceSource")
                && !source.Name.Contains("DialogAudioSource")
                && !sound.VoicePlayingSource.Contains(source) && source.GetComponent<UIAudioPlay>() == null)
                source.Pitch = pitch;
    }

    // Voices.

    public static string ModelNameToVoiceName(string characterName) =>
        characterName.Replace("_Original", "").Replace("(Clone)", "").Replace("_", "");

    public static void CreateCommonVoicePlayInfo(VoiceEvent ev, long characterId, Action<VoicePlayInfo?>? complete)
    {
        // Comparing with true also covers missing character data, where the whole expression is
        // null; either way the caller still gets its answer.
        if (DataManager.Get<CharacterData>()?.TryGetCharacterData(characterId, out var character) == true)
            CreateCommonVoicePlayInfo(ev, character.ModelPrefabName, complete);
        else
            complete?.Invoke(null);
    }

    public static void CreateCommonVoicePlayInfo(VoiceEvent ev, string modelPrefabName, Action<VoicePlayInfo?>? complete)
    {
        // The length is checked first because Next(0) returns 0, which would read the first hash
        // of a row that has none. Otherwise one hash is drawn at random, so repeated calls can
        // give different lines.
        if (DataManager.Get<AudioData>() is AudioData data && data.GetVoiceCommon(ev, out var row) && row.VoiceHashLength > 0)
            CreateVoicePlayInfo(data.GetVoiceData(row.VoiceHash(Random.Shared.Next(row.VoiceHashLength))),
                ModelNameToVoiceName(modelPrefabName), complete);
        else
            complete?.Invoke(null);
    }

    public static void CreateVoicePlayInfo(VoiceExcel voiceExcel, string voiceNamePreFix, Action<VoicePlayInfo?>? complete)
    {
        if (voiceExcel.IsEmpty)
        {
            // An empty row must answer too, because Gather waits for each load it was given.
            complete?.Invoke(null);
            return;
        }
        var (clipName, delay, volume) = GameSetting.Language == Language.Kr
            ? (voiceExcel.AudioClipKr, voiceExcel.DelayKr, voiceExcel.VolumeKr)
            : (voiceExcel.AudioClipJp, voiceExcel.DelayJp, voiceExcel.VolumeJp);
        // The prefix is both the folder and the start of the file name: prefix "Abc" with clip
        // "_Move_1" gives "Audio/VOC_JP/JP_Abc/Abc_Move_1". The language changes only the clip
        // name, delay and volume, not the folder.
        var path = $"{Voices}{voiceNamePreFix}/{voiceNamePreFix}{clipName}";
        MediaService.LoadVoiceAsync(path, complete == null ? null : clip => complete(clip == null ? null : new()
        {
            SoundClip = clip,
            Volume = volume,
            Delay = delay,
            Path = path,
            VoiceHash = voiceExcel.NameHash,
            OnlyOne = voiceExcel.OnlyOne,
            Priority = voiceExcel.Priority,
        }));
    }

    public static void LoadVoiceClipByFileName(string? fileNameKey, Action<SoundClip?>? complete)
    {
        // The folder is the part before the first underscore, so "Abc_Title_1" is looked for under
        // "JP_Abc/"; a name without an underscore is its own folder.
        if (string.IsNullOrEmpty(fileNameKey))
            complete?.Invoke(null);
        else
            MediaService.LoadVoiceAsync($"{Voices}{fileNameKey.Split('_')[0]}/{fileNameKey}", complete);
    }

    /// <summary>"CALLNAME1" and "CALLNAME2" are the player's own name.</summary>
    private static void LoadDialogClip(string? fileName, Action<SoundClip?>? onComplete)
    {
        // Index 0 marks an ordinary file name. For 1 and 2 an existing TTS file comes first, and
        // the default clip of that index is used only when there is none.
        var index = fileName switch { "CALLNAME1" => 1, "CALLNAME2" => 2, _ => 0 };
        if (index == 0)
            LoadVoiceClipByFileName(fileName, onComplete);
        else if (TTSService.ExistTTSFile(index))
            TTSService.LoadTTSClip(index, onComplete);
        else if (index == 1)
            TTSService.LoadDefaultTTSClip(onComplete);
        else
            TTSService.LoadDefaultTTS2Clip(onComplete);
    }

    public static void LoadScenarioVoiceClip(string? voiceJp, Action<SoundClip?>? onComplete) => LoadDialogClip(voiceJp, onComplete);

    /// <summary>Of a line, in the player's language.</summary>
    public static string[] VoicesOf(CharacterDialogInfoBase line) => GameSetting.Language == Language.Kr
        ? [.. Enumerable.Range(0, line.VoiceClipsKrLength).Select(line.VoiceClipsKr)]
        : [.. Enumerable.Range(0, line.VoiceClipsJpLength).Select(line.VoiceClipsJp)];

    public static void LoadAudioClipsByDialog(IEnumerable<string> voiceClips, Action<List<SoundClip>>? onComplete) =>
        SoundManager.Instance.StartRoutine(co_LoadAudioClipsByDialog(voiceClips, onComplete));

    /// <summary>In order, without those that fail.</summary>
    public static IEnumerator co_LoadAudioClipsByDialog(IEnumerable<string> voiceClips, Action<List<SoundClip>>? onComplete)
    {
        var clips = new List<SoundClip>();
        // Each name is loaded only after the one before has answered. A failed name leaves no gap,
        // so positions in the result need not match those in voiceClips.
        foreach (var name in voiceClips)
            yield return Gather<SoundClip>([done => LoadDialogClip(name, done)], clips.Add);
        onComplete?.Invoke(clips);
    }

    public static void LoadOperatorVoiceClips(IReadOnlyList<OperatorExcel> excels, Action<Dictionary<long, List<SoundClip>>>? onComplete) =>
        SoundManager.Instance.StartRoutine(co_LoadOperatorVoiceClips(excels, onComplete));

    public static IEnumerator co_LoadOperatorVoiceClips(IReadOnlyList<OperatorExcel> excels,
        Action<Dictionary<long, List<SoundClip>>>? onComplete)
    {
        var all = new Dictionary<long, List<SoundClip>>();
        foreach (var row in excels)
        {
            var isKr = GameSetting.Language == Language.Kr;
            var names = Enumerable.Range(0, isKr ? row.VoiceClipsKrLength : row.VoiceClipsJpLength)
                .Select(i => isKr ? row.VoiceClipsKr(i) : row.VoiceClipsJp(i)).ToArray();
            // The list is entered before its clips load, so a row without clips keeps an empty
            // list. A repeated UniqueId replaces the earlier list.
            List<SoundClip> clips = all[row.UniqueId] = [];
            // These names go to the loader as they are, without the voice folder that the other
            // voice loads add. One row's clips are requested together, the rows one after another.
            yield return Gather<SoundClip>(names.Select<string, Action<Action<SoundClip?>>>(static name => done =>
                MediaService.LoadVoiceAsync(name, done)), clips.Add);
        }
        onComplete?.Invoke(all);
    }

    // Tables of one character. Each builder reports once, when every load has.

    private static IEnumerator Gather<T>(IEnumerable<Action<Action<T?>>> loads, Action<T> take) where T : class
    {
        // The array makes every Answer before the first wait; a lazy sequence would make each one
        // only when the loop reached it. Waiting in this order also hands the results to take in
        // the order of the loads, whichever finishes first.
        Answer<T?>[] answers = [.. loads.Select(static load => new Answer<T?>(load))];
        foreach (var answer in answers)
        {
            yield return answer;
            if (answer.Value != null)
                take(answer.Value);
        }
    }

    /// <summary>A figure has sounds for sixty states: one state after another they would take a hundred frames.</summary>
    private static IEnumerator Together(IEnumerable<IEnumerator> builds)
    {
        // ToArray starts all the routines now. Left lazy, the loop below would start each one only
        // after the previous had ended.
        var routines = builds.Select(static build => SoundManager.Instance.StartRoutine(build)).ToArray();
        foreach (var routine in routines)
            yield return routine;
    }

    private static IEnumerator GatherVoices(int count, Func<int, uint> hash, string prefix, Action<List<VoicePlayInfo>> complete)
    {
        var lines = new List<VoicePlayInfo>();
        yield return Gather(VoicesOf(count, hash, prefix), lines.Add);
        // With no line loaded, complete is not called at all, so the callers' tables have no key
        // for that row.
        if (lines.Count > 0)
            complete(lines);
    }

    /// <summary>
    /// Nothing is loaded here: each item is a load that looks up its row and starts when Gather's
    /// Answer runs it.
    /// </summary>
    private static IEnumerable<Action<Action<VoicePlayInfo?>>> VoicesOf(int count, Func<int, uint> hash, string prefix) =>
        Enumerable.Range(0, count)
        .Select<int, Action<Action<VoicePlayInfo?>>>(i => done =>
            CreateVoicePlayInfo(DataManager.Need<AudioData>().GetVoiceData(hash(i)), prefix, done));

    private static IEnumerator CreateAudioPlayInfos(StateSounds state, Action<List<AudioPlayInfo>> complete)
    {
        var infos = new List<AudioPlayInfo>();
        yield return Gather<AudioPlayInfo>(state.Clips.Select<string, Action<Action<AudioPlayInfo?>>>(path => done =>
        {
            var address = Effects + path;
            SoundManager.GetClip(address, clip => done(clip == null ? null : new()
            {
                AddressKey = address,
                SoundClip = clip,
                Delay = state.Delay,
                Priority = state.Priority,
                Volume = state.Volume,
                IgnoreInterruptDelay = state.IgnoreInterruptDelay,
                IgnoreInterruptPlay = state.IgnoreInterruptPlay,
            }));
        }), infos.Add);
        // Reported even when empty; CreateAnimatorAudioTable then leaves the state out.
        complete(infos);
    }

    private static IEnumerator CreateVoicePlayInfos(StateSounds state, Action<List<VoicePlayInfo>?> complete)
    {
        var infos = new List<VoicePlayInfo>();
        yield return Gather(VoicesOf(state.Voices.Length, i => state.Voices[i], state.VoiceNamePrefix), infos.Add);
        // Null means that the state names no voices, and an empty list that it names some but none
        // loaded. CreateAnimatorVoiceTable leaves out the first and keeps an entry for the second.
        complete(state.Voices.Length == 0 ? null : infos);
    }

    public static IEnumerator CreateAnimatorAudioTable(string aniControllerName,
        Action<Dictionary<uint, AnimatorStateAudioInfo>?>? complete) =>
        CreateAnimatorAudioTable(StateSounds.OfBattle(aniControllerName), complete);

    public static IEnumerator CreateAnimatorAudioTable(Dictionary<uint, StateSounds>? states,
        Action<Dictionary<uint, AnimatorStateAudioInfo>?>? complete)
    {
        var table = new Dictionary<uint, AnimatorStateAudioInfo>();
        yield return Together((states ?? []).Select(state => CreateAudioPlayInfos(state.Value, infos =>
        {
            if (infos.Count > 0)
                table[state.Key] = new() { AudioPlayInfos = infos };
        })));
        // Null tells the caller that there were no states to build from; states without a single
        // loaded clip give an empty table instead.
        complete?.Invoke(states == null ? null : table);
    }

    public static IEnumerator CreateAnimatorVoiceTable(string aniControllerName,
        Action<Dictionary<uint, AnimatorStateVoiceInfo>?>? complete) =>
        CreateAnimatorVoiceTable(StateSounds.OfBattle(aniControllerName), complete);

    public static IEnumerator CreateAnimatorVoiceTable(Dictionary<uint, StateSounds>? states,
        Action<Dictionary<uint, AnimatorStateVoiceInfo>?>? complete)
    {
        var table = new Dictionary<uint, AnimatorStateVoiceInfo>();
        yield return Together((states ?? []).Select(state => CreateVoicePlayInfos(state.Value, infos =>
        {
            if (infos != null)
                table[state.Key] = new() { VoicePlayInfos = infos };
        })));
        complete?.Invoke(states == null ? null : table);
    }

    public static IEnumerator CreateLogicEffectVoiceTable(SceneObject gameObject, bool self,
        Action<Dictionary<uint, List<VoicePlayInfo>>>? complete)
    {
        // An object named "Foo_Bar_Original(Clone)" gives "FooBar". The suffixes are removed
        // before the underscores, or "Original" would stay in the name.
        var prefix = ModelNameToVoiceName(gameObject.Name);
        var table = new Dictionary<uint, List<VoicePlayInfo>>();
        var data = DataManager.Get<AudioData>();
        // Missing audio data counts as no rows, so the caller gets an empty table and not null.
        yield return Together(((self ? data?.LogicEffectSelfExcels : data?.LogicEffectExcels) ?? [])
            .Select(row => GatherVoices(row.VoiceHashLength, i => row.VoiceHash(i), prefix,
                lines => table[row.LogicEffectNameHash] = lines)));
        complete?.Invoke(table);
    }

    /// <summary>Null for a character without such voices.</summary>
    public static IEnumerator CreateSkillUseVoiceTable(SceneObject gameObject, Action<Dictionary<string, List<VoicePlayInfo>>?>? complete)
    {
        var prefix = ModelNameToVoiceName(gameObject.Name);
        // Made by the first row that has a loaded line, so it stays null when no row has one.
        Dictionary<string, List<VoicePlayInfo>>? table = null;
        yield return Together((DataManager.Get<AudioData>()?.SkillUseExcels ?? [])
            .Select(row => GatherVoices(row.VoiceHashLength, i => row.VoiceHash(i), prefix, lines => (table ??= [])[row.Name] = lines)));
        complete?.Invoke(table);
    }

    public static IEnumerator CreateBattleCommonVoiceTable(SceneObject gameObject,
        Action<Dictionary<VoiceEvent, List<VoicePlayInfo>>>? complete)
    {
        var prefix = ModelNameToVoiceName(gameObject.Name);
        var table = new Dictionary<VoiceEvent, List<VoicePlayInfo>>();
        var builds = new List<IEnumerator>();
        // Both ev and row are new in each turn of the loop, so the lambdas, which run later, keep
        // the values of their own event.
        foreach (var ev in BattleEvents)
            if (DataManager.Get<AudioData>() is AudioData data && data.GetVoiceCommon(ev, out var row))
                builds.Add(GatherVoices(row.VoiceHashLength, i => row.VoiceHash(i), prefix, lines => table[ev] = lines));
        yield return Together(builds);
        complete?.Invoke(table);
    }

    /// <summary>
    /// One clip is drawn at random per call. Delay is not carried over: PlayByAudioData passes the
    /// data's delay to StartProgress itself.
    /// </summary>
    public static AudioPlayInfo? ConvertToAudioPlayInfo(AudioSourceData? data) => data?.ValidateAudioClips() != true ? null : new()
    {
        SoundClip = data.AudioClips[Random.Shared.Next(data.AudioClips.Count)],
        GroupId = data.GroupId,
        Priority = data.Priority,
        IgnoreInterruptDelay = data.IgnoreInterruptDelay,
        IgnoreInterruptPlay = data.IgnoreInterruptPlay,
        Volume = data.Volume,
    };

    /// <summary>From a behaviour's number: EX skills are 11 to 20 there, public skills 21 to 30.</summary>
    public static bool ConvertToSkillSlot(int behaviour, out SkillSlot slot)
    {
        // Behaviour 11 gives ExSkill01, 13 the slot two after it, and 21 PublicSkill01; 10 or 31
        // gives None and a false result. The sums need the ten slots of each kind to stay
        // consecutive in SkillSlot.
        slot = behaviour switch
        {
            >= 11 and <= 20 => SkillSlot.ExSkill01 + (behaviour - 11),
            >= 21 and <= 30 => SkillSlot.PublicSkill01 + (behaviour - 21),
            _ => SkillSlot.None,
        };
        return slot != SkillSlot.None;
    }
}
