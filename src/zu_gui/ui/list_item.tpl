<div style="width: 100%; height: 100px; margin: 10px; background-color: rgba(128, 128, 128, 1); justify-content: center">
    <span style="font-size: 30px">{{it.i}}</span>
</div>
