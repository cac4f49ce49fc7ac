using Newtonsoft.Json;

namespace Zorv.Engine;

/// <summary>
/// What authors write down and many objects share: the settings of a clip, a sound with its volume, the look of an effect.
/// Its file (kind "data") is JSON whose `kind` names the class; a field that holds an asset is written as that asset's address,
/// or, for another data asset, as an object on the spot:
///
///     { "kind": "SoundCue", "volume": 0.5, "clip": "audio/sfx/bell", "next": { "volume": 0.2, "clip": "audio/sfx/echo" } }
///
/// Templates, timeline clips and other data assets name it by its own address, an animation clip's event as "@address".
/// </summary>
[JsonConverter(typeof(KindConverter))]
public abstract class DataAsset : Asset, IRefersToAssets
{
    private IReadOnlyList<AssetReference> references = [];

    IReadOnlyList<AssetReference> IRefersToAssets.References => references;

    /// <summary>A field that the class doesn't have is a fault, as is a kind that the program doesn't know.</summary>
    public static DataAsset Read(string text, string name = "")
    {
        var references = new List<AssetReference>();
        var made = DataText.Read<DataAsset>(text, references);
        made.references = references;
        if (made.Name == "")
            made.Name = name;
        return made;
    }
}

/// <summary>Read from a file that names others by address. The loader fills them in before it hands the asset out.</summary>
internal interface IRefersToAssets
{
    public IReadOnlyList<AssetReference> References { get; }
}
