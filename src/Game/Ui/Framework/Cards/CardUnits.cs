/*
 * Closes the generic row classes UIAssetCard_1DUnit and UIAssetCard_2DUnit over one asset type at
 * a time; the bodies are empty, so behaviour comes from those bases.
 */
namespace Zorv.Ui;

// Rows of lists, one class for each kind of card, so that templates can name them.

public sealed class UICharacterCard_1DUnit : UIAssetCard_1DUnit<CharacterObject>;

public sealed class UICharacterCard_2DUnit : UIAssetCard_2DUnit<CharacterObject>;

/// <summary>
/// Takes the same objects as UICharacterCard_2DUnit, but is a type of its own.
/// </summary>
public sealed class UILobbyCharacterSelectCard_2DUnit : UIAssetCard_2DUnit<CharacterObject>;

public sealed class UIEquipmentCard_1DUnit : UIAssetCard_1DUnit<EquipmentObject>;

public sealed class UIEquipmentCard_2DUnit : UIAssetCard_2DUnit<EquipmentObject>;

public sealed class UINonEquipmentCard_1DUnit : UIAssetCard_1DUnit<ItemObject>;

public sealed class UINonEquipmentCard_2DUnit : UIAssetCard_2DUnit<ItemObject>;

public sealed class UIFurnitureCard_2DUnit : UIAssetCard_2DUnit<FurnitureObject>;

public sealed class UITSSCard_1DUnit : UIAssetCard_1DUnit<TSSObject>;

public sealed class UITSSCard_2DUnit : UIAssetCard_2DUnit<TSSObject>;
