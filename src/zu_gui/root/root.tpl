<div
    isSendNextLayer="1"
    style="width: 100%; height: 100%"
    on-down="down(e)"
    on-up="up(e)"
    on-move="move(e)"
    on-tap="click(e)"
    on-multipointer="multipointer(e)"
    on-dbltap="dbclick(e)"
    on-longtap="longtap(e)"
>
    <div group="background" w-class="layer" style="z-index: 0"></div>
    <div group="scene" w-class="layer" style="z-index: 1"></div>
    <div group="main" w-class="layer" style="z-index: 2"></div>
    <div group="guide_scene" w-class="layer" style="z-index: 3"></div>
    <div group="secondary" w-class="layer" style="z-index: 4"></div>
    <div group="top" w-class="layer" style="z-index: 6"></div>
    <div group="login" w-class="layer" style="z-index: 7"></div>
    <div group="cover" w-class="layer" style="z-index: 8; background-color: #000000b3"></div>
    <div group="cover_pop" w-class="layer" style="z-index: 10"></div>
    <div group="top_tip" w-class="layer" style="z-index: 11"></div>
    <div group="guide" w-class="layer" style="z-index: 12"></div>
    <div group="pop_tip" w-class="layer" style="z-index: 13; pointer-events: none"></div>
    <div group="screen" w-class="layer" style="z-index: 14; pointer-events: none"></div>
    <div group="download" w-class="layer" style="z-index: 16; width: 0px"></div>
    <div group="connect" w-class="layer" style="z-index: 22; pointer-events: none"></div>
    <div group="offLine" w-class="layer" style="z-index: 26"></div>
</div>
