using System.Text;

namespace Zorv.Engine;

/// <summary>How one kind of file becomes an asset: `Decode` on a worker, then `Finish`, if there is one, on the main thread.</summary>
public sealed record AssetDecoder(Func<AssetEntry, byte[], object> Decode, Func<AssetEntry, object, object>? Finish = null);

/// <summary>
/// Loads assets by address. Reading and decoding happen on workers; the end comes on the main thread, and it always comes.
/// Which kinds there are is settled by the program, never by a file.
/// </summary>
public static class AssetLoader
{
    private static readonly Dictionary<string, AssetDecoder> Decoders = new(StringComparer.Ordinal)
    {
        ["ui"] = new(static (_, bytes) => Text(bytes),
            static (entry, text) => TemplateBuilder.Build((string)text, entry.Address + ".ui", OpenPart)),
        ["clip"] = new(static (_, bytes) => AnimationClip.Read(Text(bytes))),
        ["animator"] = new(static (_, bytes) => AnimatorController.Read(Text(bytes)),
            static (entry, controller) => WithClips(entry, (AnimatorController)controller)),
        ["skeleton"] = new(static (_, bytes) => SkeletonData.Read(Text(bytes))),
        ["data"] = new(static (entry, bytes) => DataAsset.Read(Text(bytes), entry.Address[(entry.Address.LastIndexOf('/') + 1)..])),
        ["particles"] = new(static (_, bytes) => ParticleEffectData.Read(Text(bytes))),
        ["mixer"] = new(static (_, bytes) => SoundMixer.Read(Text(bytes))),
        ["ogg"] = new(static (entry, bytes) => SoundClip.FromVorbis(entry.Address, bytes, bytes.Length > StreamedSoundBytes)),
        ["png"] = new(static (_, bytes) => PictureFile.Read(bytes), static (entry, picture) => ((PictureFile)picture)
            .ToTexture(entry.Address)),
        ["jpg"] = new(static (_, bytes) => PictureFile.Read(bytes), static (entry, picture) => ((PictureFile)picture)
            .ToTexture(entry.Address)),
        // A picture that is laid side by side over a ground or a sky.
        ["tile"] = new(static (_, bytes) => PictureFile.Read(bytes), static (entry, picture) => ((PictureFile)picture)
            .ToTexture(entry.Address, repeats: true)),
        ["atlas"] = new(static (_, bytes) => SpriteAtlas.ReadLines(Text(bytes)),
            static (entry, sprites) => MakeAtlas(entry, (List<(int, AtlasSprite)>)sprites)),
        ["mesh"] = new(static (_, bytes) => Mesh.Read(bytes)),
        ["txt"] = new(static (_, bytes) => Text(bytes)),
        ["json"] = new(static (_, bytes) => Text(bytes)),
        ["bytes"] = new(static (_, bytes) => bytes),
    };

    /// <summary>A longer sound is decoded while it plays.</summary>
    private const int StreamedSoundBytes = 48 * 1024;

    private static readonly Dictionary<string, LoadOperation> Operations = [];

    /// <summary>
    /// Addresses whose dependencies are being asked for: one that leads back to itself is left out, or it would never end.
    /// </summary>
    private static readonly HashSet<string> Opening = [];

    /// <summary>Told once each: a story may name one in every line.</summary>
    private static readonly HashSet<string> Missed = [];

    /// <summary>A screen uses the same part up to sixty times, and to read one opens its whole bundle.</summary>
    private static readonly Dictionary<string, string> Parts = new(StringComparer.OrdinalIgnoreCase);

    public static AssetSource Source
    {
        get;
        set
        {
            field = Between?.Invoke(value) ?? value;
            Missed.Clear();
            Parts.Clear();
        }
    } = new CombinedSource();

    /// <summary>Puts something between the loads and each source to come, for tests that watch or spoil them.</summary>
    public static Func<AssetSource, AssetSource>? Between { get; set; }

    /// <summary>Hears of each load from within its caller, also of what is there already. For tests that tell callers apart.</summary>
    public static Action<string>? Asked { get; set; }

    /// <summary>Something that was asked for hasn't ended yet.</summary>
    public static bool IsBusy => Operations.Values.Any(static operation => !operation.IsDone);

    /// <summary>Where `use` in templates finds its parts.</summary>
    public static string PartFolder { get; set; } = "ui/parts/";

    public static void Register(string kind, AssetDecoder decoder) => Decoders[kind] = decoder;

    /// <summary>Takes one reference to the asset at an address.</summary>
    public static LoadOperation Load(string address)
    {
        address = address.ToLowerInvariant();
        Asked?.Invoke(address);
        if (!Operations.TryGetValue(address, out var operation) || operation.Status == LoadStatus.Failed)
            Operations[address] = operation = Begin(address);
        operation.References++;
        return operation;
    }

    /// <summary>Ends before it returns: whatever is still under way is waited for.</summary>
    public static LoadOperation LoadNow(string address)
    {
        var operation = Load(address);
        Complete(operation);
        return operation;
    }

    public static LoadGroup LoadLabel(string label) => new([.. Source.WithLabel(label).Select(static entry => Load(entry.Address))]);

    /// <summary>Opens a scene from the template at an address. The operation's result is the scene.</summary>
    public static SceneOperation LoadScene(string address, SceneMode mode = SceneMode.Single) => new(Load(address), mode);

    /// <summary>Lets go of everything without references. What live objects still use stays until they are gone, too.</summary>
    public static IWaitable UnloadUnused()
    {
        // What goes may have held others.
        while (Operations.Where(static pair => !pair.Value.IsValid && pair.Value.IsDone).ToArray() is { Length: > 0 } unused)
            foreach (var (address, operation) in unused)
            {
                Operations.Remove(address);
                operation.Forget();
                foreach (var dependency in operation.Dependencies)
                    dependency.Release();
            }
        return new Collection();
    }

    internal static void Release(LoadOperation operation)
    {
        if (operation.References > 0)
            operation.References--;
    }

    /// <summary>What was made is made again when it is asked for. What is still being read will be made for the first time.</summary>
    internal static void ForgetMade()
    {
        foreach (var (address, operation) in Operations)
            if (!operation.IsUnmade)
                Operations.Remove(address);
    }

    internal static void Reset()
    {
        Operations.Clear();
        Source = new CombinedSource();
    }

    private static LoadOperation Begin(string address)
    {
        var operation = new LoadOperation(address);
        if (Source.Find(address) is not AssetEntry entry)
        {
            if (Missed.Add(address))
                Log.Warning($"There is no asset '{address}'.");
            operation.Finish(null, new FileNotFoundException($"There is no asset '{address}'."));
            return operation;
        }
        if (!Decoders.TryGetValue(entry.Kind, out var decoder))
        {
            operation.Finish(null, new NotSupportedException($"'{address}' is of the unknown kind '{entry.Kind}'."));
            return operation;
        }
        operation.Entry = entry;
        Opening.Add(address);
        operation.Dependencies = [.. entry.Dependencies.Where(static other => !Opening.Contains(other.ToLowerInvariant())).Select(Load)];
        Opening.Remove(address);
        var source = Source;
        operation.Work = Task.Run(() => decoder.Decode(entry, source.Read(entry)));
        operation.Work.ContinueWith(_ => MainThread.Post(() => TryFinish(operation)), TaskScheduler.Default);
        return operation;
    }

    /// <summary>Goes on once everything that the asset needs is there.</summary>
    private static void TryFinish(LoadOperation operation)
    {
        if (operation.IsDone || operation.Work is not { IsCompleted: true })
            return;
        foreach (var dependency in operation.Dependencies)
        {
            if (dependency.IsDone)
                continue;
            dependency.Completed += _ => TryFinish(operation);
            return;
        }
        if (!Finish(operation))
            TryFinish(operation);
    }

    private static void Complete(LoadOperation operation)
    {
        while (!operation.IsDone)
        {
            foreach (var dependency in operation.Dependencies)
                Complete(dependency);
            // Its own dependencies may have ended it already.
            if (operation.Work is not Task<object> work)
                return;
            try
            {
                work.Wait();
            }
            catch (AggregateException)
            {
                // Finish reads the failure from the task.
            }
            Finish(operation);
        }
    }

    /// <summary>False when the asset was made but refers to others that must be loaded first.</summary>
    private static bool Finish(LoadOperation operation)
    {
        try
        {
            if (operation.Made == null)
            {
                var decoded = operation.Work!.GetAwaiter().GetResult();
                var finish = Decoders[operation.Entry!.Kind].Finish;
                operation.Made = finish == null ? decoded : finish(operation.Entry, decoded);
                if (operation.Made is Template { Faults: [var fault, ..] faults })
                    Log.Warning($"{fault}{(faults.Count > 1 ? $" ({faults.Count - 1} more)" : "")}");
                if (operation.Made is IRefersToAssets { References: { Count: > 0 } references })
                {
                    LoadReferences(operation, references);
                    return false;
                }
            }
            operation.FillFields?.Invoke();
            operation.Finish(operation.Made, null);
        }
        catch (Exception error)
        {
            Log.Error($"The load of '{operation.Address}'", error);
            operation.Finish(null, error);
        }
        return true;
    }

    private static void LoadReferences(LoadOperation operation, IReadOnlyList<AssetReference> references)
    {
        var needed = new List<LoadOperation>(operation.Dependencies);
        foreach (var reference in references)
        {
            var loads = reference.Addresses.Select(Load).ToArray();
            var isFilled = false;
            // Before the asset is handed out, whichever load ends last.
            operation.FillFields += Fill;
            foreach (var load in loads)
            {
                // Assets may refer to each other: such a field is filled when the other one is ready.
                if (load != operation && !load.DependsOn(operation))
                    needed.Add(load);
                load.Completed += _ => Fill();
            }

            void Fill()
            {
                if (isFilled || !Array.TrueForAll(loads, static load => load.IsDone))
                    return;
                isFilled = true;
                reference.Fill(loads);
            }
        }
        operation.Dependencies = [.. needed];
    }

    private static string? OpenPart(string name)
    {
        if (!Parts.TryGetValue(name, out var text) && Source.Find((PartFolder + name).ToLowerInvariant()) is AssetEntry entry)
            Parts[name] = text = Text(Source.Read(entry));
        return text;
    }

    private static SpriteAtlas MakeAtlas(AssetEntry entry, List<(int, AtlasSprite)> sprites) =>
        SpriteAtlas.Make(sprites, [.. entry.Dependencies.Select(static page =>
            Operations.GetValueOrDefault(page.ToLowerInvariant())?.As<Texture>())]);

    /// <summary>Clips are dependencies; a state names its clip by address or by the address's last part.</summary>
    private static AnimatorController WithClips(AssetEntry entry, AnimatorController controller)
    {
        foreach (var state in controller.States)
            if (state.ClipName != "" && entry.Dependencies.FirstOrDefault(address =>
                $"/{address}".EndsWith($"/{state.ClipName}", StringComparison.OrdinalIgnoreCase)) is string clip)
                state.Clip = Operations.GetValueOrDefault(clip.ToLowerInvariant())?.As<AnimationClip>();
        return controller;
    }

    private static string Text(byte[] bytes) =>
        Encoding.UTF8.GetString(bytes.AsSpan().StartsWith(Encoding.UTF8.Preamble) ? bytes.AsSpan(3) : bytes);

    /// <summary>
    /// Over when the collector has been through and what it found was freed. Only pictures on the graphics card wait for that: without any,
    /// the runtime knows best when to look.
    /// </summary>
    private sealed class Collection : IWaitable
    {
        private readonly Task work = Texture.BytesOnCard == 0 ? Task.CompletedTask : Task.Run(static () =>
        {
            GC.Collect();
            GC.WaitForPendingFinalizers();
        });

        public bool IsDone => work.IsCompleted;
    }
}

/// <summary>The loading of a scene by address.</summary>
public sealed class SceneOperation : IWaitable
{
    private readonly LoadOperation load;
    private bool isUnloaded;

    internal SceneOperation(LoadOperation load, SceneMode mode)
    {
        this.load = load;
        load.Completed += _ => Open(mode);
    }

    public string Address => load.Address;

    public bool IsDone => load.IsDone;

    public LoadStatus Status { get; private set; }

    public Scene? Scene { get; private set; }

    public Exception? Error => load.Error;

    /// <summary>Called once, when the scene is open or has failed; at once when that is so already.</summary>
    public void WhenDone(Action call) => load.Completed += _ => call();

    /// <summary>Destroys the scene's objects and gives back the template. A scene that is still loading never opens.</summary>
    public void Unload()
    {
        if (isUnloaded)
            return;
        isUnloaded = true;
        if (Scene is { IsLoaded: true })
            Scenes.Unload(Scene);
        Scene = null;
        if (load.IsValid)
            load.Release();
    }

    private void Open(SceneMode mode)
    {
        // Until the last line has run, it counts as failed.
        Status = LoadStatus.Failed;
        if (isUnloaded || load.As<Template>() is not Template template || template == null)
            return;
        Scene = Scenes.Load(template.Name, () =>
        {
            var root = template.Root.Transform;
            for (var i = 0; i < root.ChildCount; i++)
            {
                var source = root.GetChild(i).SceneObject;
                SceneObject.Instantiate(source).Name = source.Name;
            }
        }, mode);
        Status = LoadStatus.Succeeded;
    }
}
