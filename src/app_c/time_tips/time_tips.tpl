<div w-class="tips" style="top: {{it.top}}px" anim="popAnim-end-animEnd">
    <div w-class="bubble">
        <img src="bell" w-class="bell" />
        <span w-class="text">{{it.title}}</span>
    </div>
</div>
